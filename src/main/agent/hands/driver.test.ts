import { Button, Key, Point } from '@nut-tree-fork/nut-js'
import type { AgentSystem } from '@tovrane/protocol'
import { expect, test } from 'vitest'
import { runOnMac, type MacClick } from '../scripts/fake-mac.fixture'
import { createInputDriver, type loadAutomation } from './driver'
import type { DriverStep } from './input'
import { TypingHelperError, type TypingHelper } from './typing-helper'

function driver(system: AgentSystem, { permitted = true, failLoads = 0, typing = {} as Partial<TypingHelper>, failClicks = false, swapped = false } = {}) {
  const calls: string[] = []
  let loads = 0
  const device = (name: string) =>
    new Proxy({ config: { autoDelayMs: 300 } }, {
      get: (target, call: string) =>
        call === 'config'
          ? target.config
          : async (...args: unknown[]) => {
              calls.push([name, call, ...args.map(word)].join(' '))
              return new Point(7, 8)
            },
    })
  const automation = {
    Button,
    Key,
    Point,
    mouse: device('mouse'),
    keyboard: device('keyboard'),
    providerRegistry: { getKeyboard: () => ({ setKeyboardDelay: () => {} }) },
  } as unknown as Awaited<ReturnType<typeof loadAutomation>>
  const helper: TypingHelper = {
    warm: () => {},
    ready: async () => true,
    type: async (text) => void calls.push(`helper types ${text}`),
    key: async (code, down) => void calls.push(`helper ${code} ${down ? 'down' : 'up'}`),
    stop: () => {},
    ...typing,
  }
  const made = createInputDriver({
    system,
    inputPermitted: () => permitted,
    async load() {
      if (++loads <= failLoads) throw new Error('no native part')
      return automation
    },
    typing: system === 'win32' ? helper : null,
    buttonsSwapped: async () => swapped,
    async run(script) {
      return { output: runOnMac({ apps: [], click: (event) => calls.push(clickWord(event)) }, script), failed: failClicks }
    },
  })
  return { ...made, calls, loads: () => loads }
}

const clickWord = ({ down, at, click, flags }: MacClick) => `${down ? 'down' : 'up'} ${click} at ${at.x},${at.y} with ${flags}`
const word = (value: unknown) => (value instanceof Point ? `${value.x},${value.y}` : String(value))

test.each<[DriverStep, string[], string[]]>([
  [{ op: 'move', at: { x: 100, y: 200 } }, ['mouse setPosition 101,200', 'mouse setPosition 100,200'], ['mouse setPosition 100,200']],
  [{ op: 'press', button: 'right' }, [`mouse pressButton ${Button.RIGHT}`], [`mouse pressButton ${Button.RIGHT}`]],
  [{ op: 'wheel', direction: 'down', ticks: 2 }, Array(2).fill('mouse scrollDown 40'), Array(2).fill('mouse scrollDown 120')],
  [{ op: 'wheel', direction: 'right', ticks: 1 }, ['mouse scrollLeft 40'], ['mouse scrollRight 120']],
  [{ op: 'keyDown', key: 'A' }, [`keyboard pressKey ${Key.A}`], ['helper 65 down']],
  [{ op: 'keyUp', key: '4' }, [`keyboard releaseKey ${Key.Num4}`], ['helper 52 up']],
  [{ op: 'keyDown', key: 'Meta' }, [`keyboard pressKey ${Key.LeftCmd}`], [`keyboard pressKey ${Key.LeftWin}`]],
  [{ op: 'keyDown', key: 'Enter' }, [`keyboard pressKey ${Key.Return}`], [`keyboard pressKey ${Key.Return}`]],
  [{ op: 'text', text: 'ёж' }, ['keyboard type ёж'], ['helper types ёж']],
])('%o', async (step, onMac, onWindows) => {
  const [mac, windows] = [driver('darwin'), driver('win32')]
  await Promise.all([mac.perform(step), windows.perform(step)])
  expect([mac.calls, windows.calls]).toEqual([onMac, onWindows])
})

test('on macOS each event of a double click says which click it is, and none leaves the button down', async () => {
  const step: DriverStep = { op: 'multiClick', count: 2, modifiers: ['shift', 'super'] }
  const mac = driver('darwin')
  await mac.perform(step)
  const events = [1, 2].flatMap((click) => [`down ${click} at 7,8 with ${0x120000}`, `up ${click} at 7,8 with ${0x120000}`])
  expect(mac.calls).toEqual(['mouse getPosition', ...events])
  const broken = driver('darwin', { failClicks: true })
  await expect(broken.perform(step)).rejects.toThrow('not played')
  expect(broken.calls.at(-1)).toBe(`mouse releaseButton ${Button.LEFT}`)
})

test.each([
  ['win32', [Button.RIGHT, Button.LEFT, Button.MIDDLE]],
  ['darwin', [Button.LEFT, Button.RIGHT, Button.MIDDLE]],
] as const)("on %s a left-handed person's buttons are %j", async (system, pressed) => {
  const { prepare, perform, calls } = driver(system, { swapped: true })
  await prepare(false, new AbortController().signal)
  for (const button of ['left', 'right', 'middle'] as const) await perform({ op: 'press', button })
  expect(calls).toEqual(pressed.map((button) => `mouse pressButton ${button}`))
})

test('it says beforehand when Windows lets it type nothing', async () => {
  const { signal } = new AbortController()
  const { prepare } = driver('win32', { typing: { ready: async () => false } })
  expect([await prepare(true, signal), await prepare(false, signal)]).toEqual([false, true])
})

test('without the permission it loads nothing; a load that failed is tried again', async () => {
  const refused = driver('darwin', { permitted: false })
  await expect(refused.perform({ op: 'press', button: 'left' })).rejects.toThrow('no Accessibility permission')
  await refused.prepare(true, new AbortController().signal)
  expect(refused.loads()).toBe(0)

  const broken = driver('win32', { failLoads: 1 })
  await broken.prepare(true, new AbortController().signal)
  await broken.perform({ op: 'press', button: 'left' })
  expect(broken.loads()).toBe(2)
})

test.each([
  ['that starts again', true, ['helper 65 up']],
  ['that does not', false, [`keyboard releaseKey ${Key.A}`]],
])('a key comes up after the loss of a helper %s', async (_case, starts, calls) => {
  let lost = true
  const windows = driver('win32', {
    typing: {
      async ready() {
        lost = !starts
        return starts
      },
      async key(code, down) {
        if (lost) throw new Error('exited')
        windows.calls.push(`helper ${code} ${down ? 'down' : 'up'}`)
      },
    },
  })
  await windows.perform({ op: 'keyUp', key: 'A' })
  expect(windows.calls).toEqual(calls)
})

test('nor does one stay down that the lost helper may have pressed', async () => {
  const calls: string[] = []
  const key = async (code: number, down: boolean) => {
    calls.push(`${code} ${down}`)
    if (down) throw new TypingHelperError('step-timeout')
  }
  await expect(driver('win32', { typing: { key } }).perform({ op: 'keyDown', key: 'A' })).rejects.toThrow('step-timeout')
  expect(calls).toEqual(['65 true', '65 false'])
})
