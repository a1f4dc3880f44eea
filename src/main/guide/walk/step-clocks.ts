import type { TurnId } from '@tovrane/protocol'
import { MARK_WAIT_MAX_MS } from '../marks/mark-gate'
import { Countdown } from './countdown'

/** A mark that nobody acts on fades so long after its explanation. */
const MARK_PATIENCE_MS = 8000
/** How long a place that is only to be looked at stays after the words about it. */
const LOOK_HOLD_MS = 2000
/** A look that could not be checked is tried again, but not for ever. */
const LOOK_TRIES = 3

/**
 * Decides when the mark of a step has stood for long enough. It counts from the end of what is said about the step, and
 * anew whenever something came between the person and the mark.
 */
export class StepClocks {
  #speech: 'awaited' | 'underway' | 'heard' | 'cut' | 'none'
  #looksLeft = LOOK_TRIES
  readonly #look: Countdown
  readonly #patience: Countdown

  constructor(
    private explainedIn: TurnId,
    private readonly isOver: (turnId: TurnId) => boolean,
    over: { looked(): void; unheeded(): void },
  ) {
    this.#speech = this.#speechToCome()
    this.#look = new Countdown(() => {
      this.#looksLeft--
      over.looked()
    })
    this.#patience = new Countdown(over.unheeded)
  }

  /** What is said in this turn is about the step from now on. */
  explainIn(turnId: TurnId): void {
    if (turnId === this.explainedIn) return
    this.explainedIn = turnId
    this.#speech = this.#speechToCome()
  }

  /** Nothing more is said about the step. On a slow line the words come long after the mark. */
  get isExplained(): boolean {
    return this.#speech !== 'awaited' && this.#speech !== 'underway'
  }

  /** `kind`: what the mark is for; null while the person does not see it, or is busy with something else. */
  run(kind: 'look' | 'act' | null): void {
    const { isExplained } = this
    const looks = kind === 'look' && isExplained && this.#speech !== 'cut' && this.#looksLeft > 0
    this.#look.set(looks ? (this.#speech === 'heard' ? LOOK_HOLD_MS : MARK_WAIT_MAX_MS) : null)
    this.#patience.set(kind === 'act' && isExplained ? MARK_PATIENCE_MS : null)
  }

  /** The server has judged the look. */
  endLooks(): void {
    this.#looksLeft = 0
  }

  sentencePlaying(turnId: TurnId): void {
    if (turnId === this.explainedIn && this.#speech === 'awaited') this.#speech = 'underway'
  }

  answerPlayed(turnId: TurnId): void {
    if (turnId === this.explainedIn) this.#speech = 'heard'
  }

  turnEnd(turnId: TurnId): void {
    if (turnId !== this.explainedIn) return
    if (this.#speech === 'underway') this.#speech = 'cut'
    else if (this.#speech === 'awaited') this.#speech = 'none'
  }

  #speechToCome(): 'awaited' | 'none' {
    return this.isOver(this.explainedIn) ? 'none' : 'awaited'
  }
}
