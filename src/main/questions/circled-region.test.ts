import { expect, test } from 'vitest'
import type { Point } from '../../shared/geometry'
import { scribbleCropRect } from './circled-region'
import { ScribbleRecorder } from './scribble-recorder'

/** A pointer's way round a circle that touches 0, 0, in whole points as real ones are. Starts on its right. */
function circle(size: number, degrees: number, at: Point = { x: 0, y: 0 }): Point[] {
  const r = size / 2
  return Array.from({ length: Math.round(degrees / 6) + 1 }, (_, step) => {
    const angle = (step * 6 * Math.PI) / 180
    return { x: Math.round(at.x + r + r * Math.cos(angle)), y: Math.round(at.y + r + r * Math.sin(angle)) }
  })
}

function line(...corners: Point[]): Point[] {
  return corners.flatMap((to, index) => {
    const from = corners[index - 1]
    if (!from) return [to]
    const steps = Math.ceil(Math.hypot(to.x - from.x, to.y - from.y) / 5)
    return Array.from({ length: steps }, (_, step) => ({
      x: Math.round(from.x + ((to.x - from.x) * (step + 1)) / steps),
      y: Math.round(from.y + ((to.y - from.y) * (step + 1)) / steps),
    }))
  })
}

const wiggle = line({ x: 0, y: 50 }, { x: -8, y: 50 }, { x: -8, y: 44 }, { x: 4, y: 44 }, { x: -2, y: 54 }).slice(1)
const round = circle(100, 400)

test.each<[string, Point[], [number, number, number, number] | null]>([
  ['a circle that crosses itself', round, [0, 0, 100, 100]],
  ['the same with a wiggle on its way', [...round.slice(0, 31), ...wiggle, ...round.slice(31)], [0, 0, 100, 100]],
  ['a circle that stops short of its start', circle(100, 342), [0, 0, 100, 100]],
  ['a box drawn with its corners', line({ x: 0, y: 0 }, { x: 200, y: 0 }, { x: 200, y: 90 }, { x: 0, y: 90 }, { x: 0, y: -6 }), [0, 0, 200, 90]],
  ['two circles, of which the last counts', [...round, ...circle(60, 400, { x: -300, y: 0 })], [-300, 0, 60, 60]],
  ['a circle after a long way to it', [...line({ x: 500, y: 20 }, { x: 105, y: 50 }), ...circle(100, 342)], [0, 0, 100, 100]],
  ['three quarters of a circle', circle(100, 270), null],
  ['a swipe out and back', line({ x: 0, y: 0 }, { x: 300, y: 0 }, { x: 0, y: 6 }), null],
  ['a swipe back on its own line', line({ x: 0, y: 0 }, { x: 300, y: 0 }, { x: 0, y: 0 }), null],
  ['an L', line({ x: 0, y: 0 }, { x: 0, y: 200 }, { x: 150, y: 200 }), null],
  ['a shallow arc', circle(600, 60), null],
  ['a small wiggle', [{ x: 0, y: 50 }, ...wiggle], null],
  ['a circle too small to mean anything', circle(14, 400), null],
  ['a pointer that rests', [{ x: 5, y: 5 }], null],
])('%s', (_name, path, box) => {
  const recorder = new ScribbleRecorder()
  recorder.start()
  for (const point of path) recorder.sample(point)
  const region = recorder.stop()
  if (!box) return expect(region).toBeNull()
  const found = region && [region.x, region.y, region.width, region.height]
  // A path of straight pieces cuts its circle by a little.
  expect(found?.map((length, index) => Math.abs(length - (box[index] ?? 0)) <= 3 ? box[index] : length)).toEqual(box)
})

test('what was circled is cut out with room around it, in the pixels of the display that it is on', () => {
  const display = { id: '2', bounds: { x: 1000, y: 0, width: 800, height: 600 }, scaleFactor: 2, isPrimary: false }
  const image = { getSize: () => ({ width: 1600, height: 1200 }), isEmpty: () => false, crop: () => image, toBitmap: () => Buffer.alloc(0) }
  expect(scribbleCropRect({ x: 1100, y: 100, width: 200, height: 100 }, { display, image })).toEqual({ x: 140, y: 140, width: 520, height: 320 })
  const edges = [
    [{ x: 900, y: 100, width: 100, height: 50 }, false],
    [{ x: 900, y: 100, width: 101, height: 50 }, true],
    [{ x: 1800, y: 100, width: 50, height: 50 }, false],
    [{ x: 1000, y: 100, width: 0, height: 50 }, true],
    [{ x: 1800, y: 100, width: 0, height: 50 }, false],
  ] as const
  for (const [region, isOn] of edges) expect(scribbleCropRect(region, { display, image }) !== null).toBe(isOn)
})

test('a recorder keeps the way of one hold', () => {
  const recorder = new ScribbleRecorder()
  recorder.sample({ x: 1, y: 1 })
  recorder.start()
  expect(recorder.stop()).toBeNull()

  recorder.start()
  for (const point of round) recorder.sample(point)
  recorder.sample({ ...(round.at(-1) ?? { x: 0, y: 0 }) })
  expect(recorder.path()).toEqual(round)
  expect(recorder.stop()).toMatchObject({ x: 0, y: 0, width: 100 })
  expect(recorder.path()).toEqual([])
  recorder.sample({ x: 1, y: 1 })
  expect(recorder.path()).toEqual([])
})
