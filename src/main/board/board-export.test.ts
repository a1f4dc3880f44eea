import { clipboard, nativeImage, type NativeImage } from 'electron'
import { PNG } from 'pngjs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pause } from '../clock'
import { boardDesk } from './board-desk.fixture'
import { createBoardExport } from './board-export'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const picture = nativeImage.createFromBuffer(PNG.sync.write(new PNG({ width: 2, height: 2 })))

/** A board that is laid, and an overlay whose pictures take so many ms, after as many until it shows the board alone. */
async function board(captureMs: number, meanwhile: (desk: ReturnType<typeof boardDesk>) => void = () => {}, aloneMs = 20) {
  const desk = boardDesk()
  const { controller } = desk
  desk.open('a')
  desk.part('a', 0, 'ice')
  desk.speak(1, 0, 'a')
  await desk.pass(100)
  const lay = (height: number) => controller.laid({ boardId: 'a', paper: { x: 0, y: 0, width: 300, height }, elements: [] })
  lay(200)
  const solo: boolean[] = []
  const showAlone = () => pause(aloneMs).then(() => void solo.push(true))
  const capturePage = vi.fn(async (): Promise<NativeImage> => {
    expect(solo.at(-1)).toBe(true)
    meanwhile(desk)
    await pause(captureMs)
    return picture
  })
  const made = createBoardExport({
    current: () => controller.current,
    showAlone,
    showAll: () => solo.push(false),
    pageOn: () => ({ capturePage }),
    downloads: () => '/nowhere',
    uiLang: () => 'en',
    log() {},
  })
  await clipboard.writeText('before')
  const copy = async () => {
    const copied = made.copy()
    await desk.pass(12_000)
    return [await copied, await clipboard.readText()]
  }
  return { made, copy, lay, solo, capturePage }
}

test('a copy is the picture and its words, and another picture meanwhile waits its turn', async () => {
  const { made, copy, solo } = await board(100)
  const both = [copy(), made.copy()]
  expect([await Promise.all(both), solo]).toEqual([[[true, 'T\nH\nice'], true], [true, false, true, false]])
})

test.each<[string, ...Parameters<typeof board>]>([
  ['is wiped', 100, ({ controller }) => controller.close('x')],
  ['goes out of sight with its window', 600, (desk) => desk.moveWindow(300)],
  ['never gets its picture', 60_000],
  ['is never shown alone', 100, () => {}, 60_000],
])('a board that %s meanwhile is not told as copied, and the clipboard keeps what it has', async (_, ...how) => {
  const { copy, solo } = await board(...how)
  expect([await copy(), solo.at(-1)]).toEqual([[false, 'before'], false])
})

test('a paper that grows under the camera is taken again', async () => {
  const { copy, lay, capturePage } = await board(100)
  const copied = copy()
  await vi.advanceTimersByTimeAsync(50)
  lay(260)
  expect([(await copied)[0], capturePage.mock.calls.map(([rect]: unknown[]) => rect)]).toMatchObject([true, [{ height: 200 }, { height: 260 }]])
})
