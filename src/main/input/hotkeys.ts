import { screen } from 'electron'
import type { Point } from '../../shared/geometry'
import type { HomeKey, TalkChord } from '../../shared/hotkey-chords'
import { dispatchMachineAction, reportUserInput } from './buses'
import { HotkeyMachine } from './hotkey-machine'
import { InjectedInputFilter } from './injected-input'
import { startInputHook, type InputHook } from './input-hook'

/** Whoever moves the pointer or presses keys in the person's place announces it here. */
export const injectedInput = new InjectedInputFilter()

export interface HotkeyConfig {
  talk: TalkChord
  homeKey: HomeKey
}

export interface Hotkeys extends Pick<InputHook, 'started' | 'stop'> {
  /** An open hold is dropped; the keys still down mean nothing to the new chord. */
  reconfigure(next: HotkeyConfig): void
}

let machine = new HotkeyMachine()

/** Whether the person holds a mouse button or a modifier down: whatever the app presses then is something else. */
export const personHolds = () => machine.isHolding(performance.now())

/** Makes hotkey actions and reports of the person's input of the keys and the mouse. */
export function startHotkeys({ talk, homeKey }: HotkeyConfig): Hotkeys & InputHook {
  machine = new HotkeyMachine({ chord: talk })
  const hook = startInputHook(
    (event) => dispatchMachineAction(machine.feed(event)),
    (kind, edge, at, size) => reportUserInput(kind, edge, at && inPoints(at), size),
    injectedInput,
    homeKey,
  )
  return {
    ...hook,
    reconfigure(next) {
      dispatchMachineAction('chord.abort')
      machine = new HotkeyMachine({ chord: next.talk })
      hook.setHomeKey(next.homeKey)
    },
  }
}

/** The hook counts physical pixels on Windows. */
function inPoints(at: Point): Point {
  return process.platform === 'win32' ? screen.screenToDipPoint(at) : at
}

/** Stands where no input hook runs: a hold can only come from `dispatchMachineAction`. */
export const noHotkeys: Hotkeys = {
  started: Promise.resolve(false),
  stop() {},
  reconfigure: () => dispatchMachineAction('chord.abort'),
}
