import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createPromptYield, PROMPT_YIELD_MAX_MS } from './prompt-yield'
import { RecordingMode } from './recording-mode'
import { createVisibility } from './visibility'

let log: string[]

beforeEach(() => {
  log = []
  vi.spyOn(console, 'error').mockImplementation((line: string) => void log.push(line))
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.useFakeTimers()
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function fakeWindow(name: string, { focused = false, visible = true } = {}) {
  return {
    name,
    focused,
    visible,
    destroyed: false,
    isDestroyed() {
      return this.destroyed
    },
    isVisible() {
      return this.visible
    },
    isFocused() {
      return this.focused
    },
    hide() {
      this.visible = false
      this.focused = false
    },
    showInactive() {
      log.push(`show ${name}`)
      this.visible = true
    },
  }
}

function appWith(...windows: ReturnType<typeof fakeWindow>[]) {
  const visibility = createVisibility<(typeof windows)[number]>({
    all: () => windows,
    isOrdinary: ({ name }) => name === 'home',
    showBehind(window) {
      log.push(`behind ${window.name}`)
      window.visible = true
      return true
    },
    sendBack: ({ name }) => void log.push(`back ${name}`),
  })
  visibility.onShown((shown, focused) => log.push(`shown ${shown.map(({ name }) => name)} focus ${focused?.name}`))
  return visibility
}

test('a show brings back what the hides took down, and only that', () => {
  const home = fakeWindow('home', { focused: true })
  const notch = fakeWindow('notch')
  const closing = fakeWindow('composer')
  const visibility = appWith(home, notch, closing, fakeWindow('audio', { visible: false }))
  visibility.showAll()
  visibility.hideAll()
  visibility.forget(closing)
  notch.visible = true
  visibility.hideAll()
  visibility.showAll()
  visibility.showAll()
  expect(log.filter((line) => line.startsWith('shown'))).toEqual(['shown home,notch focus home'])
  expect(closing.visible).toBe(false)
})

test('with the focus handed away the ordinary windows come back last, behind', () => {
  const visibility = appWith(fakeWindow('home', { focused: true }), fakeWindow('notch'))
  visibility.hideAll()
  visibility.showAll({ giveFocusBack: false })
  expect(log).toEqual(['show notch', 'behind home', 'shown home,notch focus undefined'])
})

test('a window that cannot be shown, or is gone, costs the others nothing', () => {
  const gone = fakeWindow('overlay')
  const stuck = fakeWindow('composer')
  stuck.showInactive = () => {
    throw new RangeError('a window title')
  }
  const visibility = appWith(gone, stuck, fakeWindow('notch'))
  visibility.hideAll()
  gone.destroyed = true
  visibility.showAll()
  expect(log).toEqual([
    '[windows] show failed: RangeError',
    'show notch',
    'shown overlay,composer,notch focus undefined',
  ])
})

test('recordings: every window follows the switch, whatever has become of the others', () => {
  const windows = ['refuses', 'follows', 'captured', 'gone'].map((name) => ({
    name,
    isDestroyed: () => name === 'gone' && changed !== undefined,
    setContentProtection: vi.fn(() => {
      if (name === 'refuses' || (name === 'gone' && changed)) throw new Error('no')
    }),
  }))
  let changed: ((next: { showInRecordings: boolean }) => void) | undefined
  const mode = new RecordingMode(() => true)
  for (const window of windows) mode.apply(window, window.name === 'captured')
  mode.follow({
    settings: () => ({ showInRecordings: false }),
    onSettingsChanged: (listener) => {
      changed = listener
      return () => {}
    },
  })
  changed?.({ showInRecordings: true })
  changed?.({ showInRecordings: false })
  const asked = Object.fromEntries(
    windows.map(({ name, setContentProtection }) => [name, setContentProtection.mock.calls.flat()]),
  )
  expect(asked).toEqual({
    refuses: [true, false, true],
    follows: [true, false, true],
    captured: [false, false, false],
    gone: [true],
  })
  expect(mode.on()).toBe(false)
})

test('prompts: the floating windows are lowered once and come back when the last prompt has ended', async () => {
  const levels: boolean[] = []
  const floating = { isDestroyed: () => false, isAlwaysOnTop: () => true, setAlwaysOnTop: (on: boolean) => levels.push(on) }
  const app = { resigned: () => {}, active: () => {} }
  const prompts = createPromptYield({
    windows: () => [floating],
    watchActivity: (listener) => {
      Object.assign(app, listener)
      return () => {}
    },
  })

  let answer = () => {}
  prompts.yieldTo(new Promise<void>((_resolve, reject) => (answer = () => reject(new Error('refused')))))
  prompts.yieldTo()
  app.active() // Without having left: the settings are only about to open.
  answer()
  await vi.advanceTimersByTimeAsync(0)
  expect(levels).toEqual([false])
  app.resigned()
  app.active()
  vi.advanceTimersByTime(300)
  expect(levels).toEqual([false, true])

  prompts.yieldTo(new Promise(() => {}))
  vi.advanceTimersByTime(PROMPT_YIELD_MAX_MS)
  expect(prompts.active()).toBe(false)
  expect(levels).toEqual([false, true, false, true])
})
