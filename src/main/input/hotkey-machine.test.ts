import { expect, test } from 'vitest'
import type { TalkChord } from '../../shared/hotkey-chords'
import { HotkeyMachine, type HeldModifiers, type HotkeyEvent, type HotkeyKey } from './hotkey-machine'

/**
 * What a person does, step by step: "ctrl↓" presses a key and "ctrl↑" lets it go, a number waits that many ms, "mouse"
 * moves it while the system takes the named modifiers to be down: "mouse:ctrl", "mouse:" for none. A key event can carry
 * the system's view as well: "x↓:alt". Keys are named as on the keyboard, with "h" for Home's letter.
 */
function play(steps: string, chord?: TalkChord): string {
  const machine = new HotkeyMachine({ chord })
  let t = 0
  const actions = steps.split(' ').map((step) => {
    if (/^\d+$/.test(step)) {
      t += Number(step)
      return 'none'
    }
    const [what = '', flags] = step.split(':')
    const held = flags === undefined ? undefined : heldOf(flags)
    return machine.feed(what === 'mouse' ? { kind: 'mouse', t, held } : keyEvent(what, t, held))
  })
  return actions.filter((action) => action !== 'none').join(' ')
}

function keyEvent(what: string, t: number, held: HeldModifiers | undefined): HotkeyEvent {
  const name = what.slice(0, -1)
  const known: Record<string, HotkeyKey> = { ctrl: 'ctrl', alt: 'alt', shift: 'shift', meta: 'meta', esc: 'esc', h: 'home' }
  return { kind: what.endsWith('↓') ? 'down' : 'up', key: known[name] ?? 'other', t, held }
}

function heldOf(flags: string): HeldModifiers {
  const has = (name: string) => flags.split(',').includes(name)
  return { ctrl: has('ctrl'), alt: has('alt'), shift: has('shift'), meta: has('meta') }
}

test.each([
  ['a hold', 'ctrl↓ alt↓ 250 alt↑ ctrl↑', 'listen.start listen.stop'],
  ['a tap', 'ctrl↓ alt↓ 249 ctrl↑ alt↑', 'listen.start chord.abort'],
  ['a long hold with its repeats', 'ctrl↓ alt↓ 500 alt↓ 1400 alt↓ 1400 alt↓ 100 alt↑ ctrl↑', 'listen.start listen.stop'],
  ['Shift held before', 'shift↓ ctrl↓ alt↓ 300 alt↑', 'listen.start listen.stop'],
  ["another app's shortcut", 'ctrl↓ alt↓ 300 x↓ x↑ alt↑ ctrl↑', 'listen.start chord.abort'],
  ['a third modifier', 'ctrl↓ alt↓ 300 shift↓ shift↑ alt↑ ctrl↑', 'listen.start chord.abort'],
  ['one key stays, the other comes again', 'ctrl↓ alt↓ 300 alt↑ 50 alt↓ 300 alt↑', 'listen.start listen.stop listen.start listen.stop'],
  ['keys let go that were pressed before the machine', 'alt↑ ctrl↑', ''],
])('talking: %s', (_story, steps, actions) => expect(play(steps)).toBe(actions))

test.each([
  ['Home during a hold', 'ctrl↓ alt↓ h↓ h↓ h↑ alt↑ ctrl↑', 'listen.start home.toggle'],
  ['Home again without letting go', 'ctrl↓ alt↓ h↓ h↑ h↓ h↑', 'listen.start home.toggle home.toggle'],
  ['the letter alone', 'h↓ h↑', ''],
  ['Esc held down', 'esc↓ esc↓ esc↓ esc↑ esc↓', 'cancel cancel'],
  ['Esc whose release was lost', 'esc↓ x↓ esc↓', 'cancel cancel'],
  ['Esc during a hold, then a new one', 'ctrl↓ alt↓ 300 esc↓ esc↑ alt↑ alt↓', 'listen.start cancel listen.start'],
])('Home and Esc: %s', (_story, steps, actions) => expect(play(steps)).toBe(actions))

test.each([
  ['300 ms from release to release', 'ctrl↓ 900 ctrl↑ 200 ctrl↓ 100 ctrl↑', 'composer.open'],
  ['301 ms, and a third in time', 'ctrl↓ ctrl↑ 301 ctrl↓ ctrl↑ 300 ctrl↓ ctrl↑', 'composer.open'],
  ['a third tap opens nothing more', 'ctrl↓ ctrl↑ ctrl↓ ctrl↑ ctrl↓ ctrl↑', 'composer.open'],
  ['a click between', 'ctrl↓ ctrl↑ mouse: ctrl↓ ctrl↑', 'composer.open'],
  ['a letter between', 'ctrl↓ ctrl↑ x↓ x↑ ctrl↓ ctrl↑', ''],
  ['copying twice', 'ctrl↓ c↓ c↑ ctrl↑ ctrl↓ c↓ c↑ ctrl↑', ''],
  ['Command held before', 'meta↓ ctrl↓ ctrl↑ ctrl↓ ctrl↑', 'composer.open'],
  ['Command pressed meanwhile', 'ctrl↓ meta↓ ctrl↑ ctrl↓ ctrl↑', ''],
  ['Shift held before', 'shift↓ ctrl↓ ctrl↑ ctrl↓ ctrl↑', ''],
])('Ctrl twice: %s', (_story, steps, actions) => expect(play(steps)).toBe(actions))

test.each([
  ['the mouse shows it', 'ctrl↓ alt↓ 300 mouse:ctrl alt↑ ctrl↑', 'listen.start chord.abort'],
  ['the next key shows it', 'ctrl↓ alt↓ 300 x↓:alt alt↑', 'listen.start chord.abort'],
  ['both at once', 'ctrl↓ alt↓ 300 mouse: ctrl↓ alt↓', 'listen.start chord.abort listen.start'],
  ["a key's own flag is not yet up", 'ctrl↓: alt↓:ctrl 300 alt↑:ctrl,alt', 'listen.start listen.stop'],
  ['both go down again much later', 'ctrl↓ alt↓ 1501 ctrl↓ alt↓', 'listen.start chord.abort listen.start'],
  ['one goes down again while the other still repeats', 'ctrl↓ alt↓ 1000 alt↓ 501 ctrl↓', 'listen.start listen.start'],
])('a release that nobody saw: %s', (_story, steps, actions) => expect(play(steps)).toBe(actions))

test('what is held counts until the last of it is let go, or nothing has stirred for long', () => {
  const machine = new HotkeyMachine()
  const held = { ctrl: false, alt: false, shift: false, meta: false }
  const button = (edge: 'down' | 'up', which: number, t: number) => void machine.feed({ kind: 'mouse', edge, button: which, t, held })
  button('down', 1, 0)
  button('down', 2, 0)
  button('up', 1, 10)
  expect(machine.isHolding(20)).toBe(true)
  button('up', 2, 30)
  expect(machine.isHolding(40)).toBe(false)

  for (const key of ['shift', 'meta'] as const) machine.feed({ kind: 'down', key, t: 50 })
  machine.feed({ kind: 'up', key: 'shift', t: 60 })
  expect([machine.isHolding(10_059), machine.isHolding(10_060)]).toEqual([true, false])
  machine.feed({ kind: 'mouse', t: 20_000, held })
  expect(machine.isHolding(20_000)).toBe(false)
})

test('the chord of the settings is the one that listens', () => {
  expect(play('ctrl↓ meta↓ 300 meta↑ ctrl↑ ctrl↓ ctrl↑', 'ctrl+meta')).toBe('listen.start listen.stop')
  expect(play('ctrl↓ alt↓ 300 alt↑', 'ctrl+meta')).toBe('')
})
