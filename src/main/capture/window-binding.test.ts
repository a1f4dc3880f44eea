import { expect, test } from 'vitest'
import type { OpenWindow, OpenWindowsRead } from './open-windows'
import { WindowBinding } from './window-binding'

const display = { id: '1', bounds: { x: 0, y: 0, width: 1600, height: 1000 }, scaleFactor: 1, isPrimary: true }
const target = { x: 200, y: 200, width: 80, height: 30 }

const window = (id: number, x: number, changes: Partial<OpenWindow> = {}): OpenWindow => ({
  id,
  pid: id * 10,
  own: false,
  app: '',
  appId: '',
  bounds: { x, y: 100, width: 600, height: 500 },
  ...changes,
})
const front = (...windows: OpenWindow[]): OpenWindowsRead => ({ windows, front: windows[0] ?? null })

const editor = window(1, 100)
const other = window(2, 150)
const aside = window(3, 900)
const ours = window(9, 100, { own: true })

/** What a drawing on the target does at each read after the first: its offset to the right, or "hidden". */
function follow(reads: OpenWindowsRead[], at = target): (number | string)[] {
  const binding = new WindowBinding(at, display)
  return reads.map((read) => {
    binding.update(read)
    return binding.view.visible ? binding.view.offset.x : 'hidden'
  })
}

test('a drawing goes where its window goes, once that has come to rest on the display', () => {
  const moved = front(window(1, 200))
  expect(follow([front(editor), moved, moved])).toEqual([0, 'hidden', 100])
  const away = front(window(1, 1500))
  expect(follow([front(editor), away, away])).toEqual([0, 'hidden', 'hidden'])
  const wide = front(window(1, 100, { bounds: { x: 100, y: 100, width: 700, height: 500 } }))
  expect(follow([front(editor), wide, wide, front(editor), front(editor)])).toEqual([0, 'hidden', 'hidden', 'hidden', 0])
})

test('it is hidden while its window is covered, or gone', () => {
  expect(follow([front(editor), front(other, editor), front(aside, editor), front(editor, other)])).toEqual([0, 'hidden', 0, 0])
  expect(follow([front(editor), front(aside), front(window(1, 100, { pid: 5 }))])).toEqual([0, 'hidden', 'hidden'])
  expect(follow([front(editor), front(ours, editor)])).toEqual([0, 0])
  // A call's controls float above the app that the person is in.
  expect(follow([front(editor), { windows: [other, editor], front: editor }])).toEqual([0, 0])
})

test('what lies on no window goes with the app, or with the bare desktop', () => {
  const menuBar = { x: 60, y: 0, width: 40, height: 24 }
  expect(follow([front(editor, aside), front(aside, editor), front(ours, editor), front(editor)], menuBar)).toEqual([0, 'hidden', 'hidden', 0])
  expect(follow([front(), front(aside), front()], menuBar)).toEqual([0, 'hidden', 0])
})

test('a floating window is marked only where the screenshot counts', () => {
  const read = { windows: [other, editor], front: editor }
  const moved = { windows: [window(2, 170), editor], front: editor }
  const onScreenshot = new WindowBinding(target, display, { topmost: true })
  const inApp = new WindowBinding(target, display)
  for (const binding of [onScreenshot, inApp]) for (const each of [read, moved, moved]) binding.update(each)
  expect([onScreenshot.view.offset.x, inApp.view.offset.x]).toEqual([20, 0])
})

test('keys go to its window while its app is in front, or while it floats above that', () => {
  const binding = new WindowBinding(target, display, { topmost: true })
  binding.update(front(editor))
  const reads = [front(editor, aside), front(aside, editor), { windows: [editor, aside], front: aside }, { windows: [editor], front: aside }, front(ours, editor)]
  expect(reads.map((read) => binding.isInFront(read))).toEqual([true, false, true, true, true])
})
