import type { DisplayInfo } from '@tovrane/protocol'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Size } from '../../shared/geometry'
import type { ScreenImage } from './capture'
import { createScreenCapture, findSourceForDisplay, type ScreenCapturePorts, type ScreenSource } from './screen-capture'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const display = (id: string, x: number): DisplayInfo => ({
  id,
  bounds: { x, y: 0, width: 1000, height: 600 },
  scaleFactor: 2,
  isPrimary: x === 0,
})
const left = display('1', 0)
const right = display('2', 1000)

const image = (isEmpty = false): ScreenImage => ({
  getSize: () => ({ width: 1, height: 1 }),
  isEmpty: () => isEmpty,
  crop: () => image(isEmpty),
  toBitmap: () => Buffer.alloc(4),
})
const sourcesOf = (...ids: string[]): ScreenSource[] => ids.map((display_id) => ({ display_id, thumbnail: image() }))

/** A screen whose windows hide for each capture; `seen` tells what happened to it. */
function screen(changes: Partial<ScreenCapturePorts> = {}) {
  const seen: string[] = []
  const ports: ScreenCapturePorts = {
    accessGranted: () => true,
    displays: () => [left, right],
    pointer: () => ({ x: 10, y: 10 }),
    async sources({ width, height }) {
      seen.push(`look ${width}x${height}`)
      return sourcesOf('1', '2')
    },
    mustHide: () => true,
    hideWindows: () => void seen.push('hide'),
    showWindows: () => void seen.push('show'),
    ...changes,
  }
  const capture = createScreenCapture(ports)
  capture.onCaptureDenied(() => void seen.push('denied'))
  return { ...capture, seen }
}

test('the windows are away while the system looks, and back before anyone has the picture', async () => {
  const { captureDisplay, captureWatchPrint, seen } = screen()
  const captured = captureDisplay(right).then((capture) => seen.push(`have ${capture.display.id}`))
  await vi.advanceTimersByTimeAsync(31)
  expect(seen).toEqual(['hide'])
  await vi.advanceTimersByTimeAsync(1)
  await captured
  expect(seen).toEqual(['hide', 'look 2000x1200', 'show', 'have 2'])

  await captureWatchPrint(left, { width: 320, height: 200 })
  expect(seen.slice(4)).toEqual(['look 320x200'])
})

test.each<[string, Partial<ScreenCapturePorts>, string[]]>([
  ['permission', { accessGranted: () => false }, ['denied']],
  ['empty', { sources: async () => [{ display_id: '1', thumbnail: image(true) }] }, ['hide', 'denied', 'show']],
  ['timeout', { sources: () => new Promise(() => {}) }, ['hide', 'show']],
  ['no_source', { sources: async () => sourcesOf('2') }, ['hide', 'show']],
  ['no_source', { displays: () => [] }, []],
  ['broken', { sources: () => Promise.reject(Object.assign(new Error(), { code: 'broken' })) }, ['hide', 'show']],
])('a capture that fails with "%s" leaves no window hidden, and the next one runs', async (code, fault, seen) => {
  const ports = screen(fault)
  const failed = expect(ports.captureScreens()).rejects.toMatchObject({ code })
  const next = ports.captureDisplay(left).catch(() => 'settled')
  expect(ports.captureBusy()).toBe(true)
  await vi.advanceTimersByTimeAsync(3600)
  await failed
  expect(ports.seen.slice(0, seen.length)).toEqual(seen)
  await vi.advanceTimersByTimeAsync(3600)
  await next
  expect(ports.seen.filter((what) => what === 'hide')).toHaveLength(ports.seen.filter((what) => what === 'show').length)
  expect(ports.captureBusy()).toBe(false)
})

test('another display without a picture, for which the system waits 3 s, costs this one nothing but time', async () => {
  const sources = () => new Promise<ScreenSource[]>((resolve) => setTimeout(() => resolve(sourcesOf('1')), 3050))
  const captured = screen({ sources }).captureDisplay(left)
  await vi.advanceTimersByTimeAsync(3200)
  expect((await captured).display).toBe(left)
})

test('captures take turns, and the pointer counts when the turn comes', async () => {
  let x = 10
  const { captureDisplay, captureScreens, seen } = screen({ pointer: () => ({ x, y: 10 }) })
  const first = captureDisplay(left)
  const second = captureScreens()
  await vi.advanceTimersByTimeAsync(10)
  x = 1500
  await vi.advanceTimersByTimeAsync(100)
  expect((await first).display).toBe(left)
  expect((await second)[0].display).toBe(right)
  expect(seen).toEqual(['hide', 'look 2000x1200', 'show', 'hide', 'look 2000x1200', 'show'])
})

test('a larger display beside the pointer can be read as well, and one that shows nothing is left out', async () => {
  const large = { ...right, bounds: { ...right.bounds, width: 2560, height: 1440 } }
  const dark = display('3', 4000)
  const seen: Size[] = []
  const { captureScreens } = screen({
    displays: () => [left, large, dark],
    async sources(size) {
      seen.push(size)
      return [...sourcesOf('1', '2'), { display_id: '3', thumbnail: image(true) }]
    },
  })
  const captured = captureScreens()
  await vi.advanceTimersByTimeAsync(100)
  expect(new Set((await captured).map(({ display }) => display.id))).toEqual(new Set(['1', '2']))
  expect(seen).toEqual([{ width: 2560, height: 1440 }])
})

test('a source belongs to the display that it names, and to the one at its place only when it names none', () => {
  const pick = (display: DisplayInfo, ...ids: string[]) => {
    const sources = sourcesOf(...ids)
    return sources.findIndex((source) => source === findSourceForDisplay(sources, display, [left, right]))
  }
  expect(pick(right, '2', '1')).toBe(0)
  expect(pick(right, '', '')).toBe(1)
  expect(pick(right, '', '1')).toBe(-1)
  expect(pick(display('3', 5000), '', '')).toBe(-1)
})
