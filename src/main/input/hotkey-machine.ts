import { chordModifiers, DEFAULT_TALK_CHORD, type Modifier, type TalkChord } from '../../shared/hotkey-chords'
import type { MachineAction } from './actions'

/** Left and right modifiers are one key; "home" is the letter that opens Home. */
export type HotkeyKey = Modifier | 'esc' | 'home' | 'other'

/** The modifiers that the system takes to be down. */
export type HeldModifiers = Readonly<Record<Modifier, boolean>>

/** A key event (a held key repeats "down"), or one of the mouse with the flags that came with it. `t` is in ms. */
export type HotkeyEvent =
  | { kind: 'down' | 'up'; key: HotkeyKey; t: number; held?: HeldModifiers }
  | { kind: 'mouse'; edge?: 'down' | 'up'; button?: unknown; t: number; held?: HeldModifiers }

interface MachineOptions {
  /** A shorter hold of the chord is a tap, which asks nothing. */
  tapMs?: number
  /** The longest time between the two releases of Ctrl that open the composer. */
  doubleTapMs?: number
  chord?: TalkChord
}

const MODIFIERS: readonly Modifier[] = ['ctrl', 'alt', 'shift', 'meta']
/** A held key repeats more often than this, so one that goes down again later had been let go unseen. */
const STALE_REPRESS_MS = 1_500
/** Nobody holds anything for so long without a stir. */
const STILL_HOLD_MS = 10_000

/**
 * Makes the app's hotkeys of the keys that the input hook reports. It has no timer: each question of time is decided
 * by the stamps of the events. The hook misses releases, above all when another window or a system dialog takes the
 * keyboard, so the machine trusts no key to be down for longer than the later events confirm it.
 */
export class HotkeyMachine {
  readonly #tapMs: number
  readonly #doubleTapMs: number
  readonly #chordKeys: readonly [Modifier, Modifier]
  readonly #down = new Set<Modifier>()
  readonly #lastEventAt = new Map<Modifier, number>()
  readonly #buttons = new Set<unknown>()
  #stirredAt = -Infinity
  #chordStartedAt: number | null = null
  /** The chord was let go or became something else; what follows of it means nothing. */
  #chordSpent = false
  /** A press of Ctrl alone ended then and waits for a second one. */
  #lastBareCtrlUpAt: number | null = null
  #ctrlPressIsBare = false
  #homeHeld = false
  #escHeld = false

  constructor({ tapMs = 250, doubleTapMs = 300, chord = DEFAULT_TALK_CHORD }: MachineOptions = {}) {
    this.#tapMs = tapMs
    this.#doubleTapMs = doubleTapMs
    this.#chordKeys = chordModifiers(chord)
  }

  get state(): 'idle' | 'listening' | 'chord' {
    if (this.#chordStartedAt === null) return 'idle'
    return !this.#chordSpent && this.#chordIsDown() ? 'listening' : 'chord'
  }

  /** Whether a modifier or a mouse button is down. */
  isHolding(t: number): boolean {
    return this.#down.size + this.#buttons.size > 0 && t - this.#stirredAt < STILL_HOLD_MS
  }

  feed(event: HotkeyEvent): MachineAction {
    if (event.kind !== 'mouse' || event.edge !== 'up') this.#stirredAt = event.t
    if (event.kind === 'mouse') {
      if (event.edge === 'down') this.#buttons.add(event.button)
      if (event.edge === 'up') this.#buttons.delete(event.button)
      return this.#forgetReleased(event.held, null)
    }

    const { key, t } = event
    const afterFlags = this.#forgetReleased(event.held, key)
    const afterStale = event.kind === 'down' && isModifier(key) ? this.#forgetStale(key, t) : 'none'
    const action = this.#key(event.kind, key, t)
    if (isModifier(key)) this.#lastEventAt.set(key, t)
    return [action, afterFlags, afterStale].find((each) => each !== 'none') ?? 'none'
  }

  /** The flags of a key event may not show yet what the event itself tells of its key. */
  #forgetReleased(held: HeldModifiers | undefined, except: HotkeyKey | null): MachineAction {
    if (!held || this.#down.size === 0) return 'none'
    return this.#forget(MODIFIERS.filter((key) => this.#down.has(key) && key !== except && !held[key]))
  }

  #forgetStale(pressed: Modifier, t: number): MachineAction {
    const isStale = (key: Modifier) =>
      this.#down.has(key) && t - (this.#lastEventAt.get(key) ?? t) > STALE_REPRESS_MS
    return isStale(pressed) ? this.#forget(MODIFIERS.filter(isStale)) : 'none'
  }

  /** Takes keys for released that nobody saw come up. A hold that loses one is neither a question nor a tap. */
  #forget(keys: readonly Modifier[]): MachineAction {
    const wasListening = this.state === 'listening'
    for (const key of keys) this.#letGo(key)
    if (!wasListening || this.#chordIsDown()) return 'none'
    this.#chordSpent = this.#chordStartedAt !== null
    return 'chord.abort'
  }

  #letGo(key: Modifier): void {
    this.#down.delete(key)
    if (this.#chordKeys.some((chordKey) => this.#down.has(chordKey))) return
    this.#chordStartedAt = null
    this.#chordSpent = false
    this.#homeHeld = false
  }

  #key(kind: 'down' | 'up', key: HotkeyKey, t: number): MachineAction {
    if (key !== 'ctrl') this.#lastBareCtrlUpAt = null
    if (kind === 'up') return this.#keyUp(key, t)

    if (key !== 'ctrl' && this.#down.has('ctrl')) this.#ctrlPressIsBare = false
    if (key !== 'esc') this.#escHeld = false
    switch (key) {
      case 'esc':
        return this.#escDown()
      case 'home':
        return this.#homeDown()
      case 'other':
        return this.#interruptChord()
      default:
        return this.#modifierDown(key, t)
    }
  }

  #keyUp(key: HotkeyKey, t: number): MachineAction {
    if (isModifier(key)) return this.#modifierUp(key, t)
    if (key === 'esc') this.#escHeld = false
    if (key === 'home') this.#homeHeld = false
    return 'none'
  }

  #modifierDown(key: Modifier, t: number): MachineAction {
    if (this.#down.has(key)) return 'none'
    this.#down.add(key)
    if (key === 'ctrl') this.#ctrlPressIsBare = !this.#down.has('alt') && !this.#down.has('shift')
    if (!this.#chordKeys.includes(key)) return this.#interruptChord()
    if (!this.#chordIsDown()) return 'none'
    this.#ctrlPressIsBare = false
    this.#chordStartedAt = t
    this.#chordSpent = false
    return 'listen.start'
  }

  #modifierUp(key: Modifier, t: number): MachineAction {
    if (!this.#down.has(key)) return 'none'
    const endsHold = this.#chordKeys.includes(key) && this.state === 'listening'
    const heldFor = t - (this.#chordStartedAt ?? t)
    this.#letGo(key)
    const doubleTap = key === 'ctrl' ? this.#ctrlUp(t) : 'none'
    if (!endsHold) return doubleTap
    this.#chordSpent = true
    return heldFor >= this.#tapMs ? 'listen.stop' : 'chord.abort'
  }

  #ctrlUp(t: number): MachineAction {
    const first = this.#lastBareCtrlUpAt
    this.#lastBareCtrlUpAt = null
    if (!this.#ctrlPressIsBare) return 'none'
    if (first !== null && t - first <= this.#doubleTapMs) return 'composer.open'
    this.#lastBareCtrlUpAt = t
    return 'none'
  }

  #homeDown(): MachineAction {
    if (this.#homeHeld) return 'none'
    this.#homeHeld = true
    if (!this.#chordIsDown()) return 'none'
    this.#chordSpent = true
    return 'home.toggle'
  }

  #escDown(): MachineAction {
    if (this.#escHeld) return 'none'
    this.#escHeld = true
    if (this.#chordStartedAt !== null) this.#chordSpent = true
    return 'cancel'
  }

  /** The chord was the beginning of another app's shortcut. */
  #interruptChord(): MachineAction {
    if (this.state !== 'listening') return 'none'
    this.#chordSpent = true
    return 'chord.abort'
  }

  #chordIsDown(): boolean {
    return this.#chordKeys.every((key) => this.#down.has(key))
  }
}

function isModifier(key: HotkeyKey): key is Modifier {
  return MODIFIERS.some((modifier) => modifier === key)
}
