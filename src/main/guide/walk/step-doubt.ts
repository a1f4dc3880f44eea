import { Countdown } from './countdown'
import { STEP_TIMING } from './step-watcher'

/** Quiet after whatever else the person did before it is taken for a way of doing the step. */
const GUESS_MS = 3000
/** Who was busy with other things so often is looked at ever more rarely. */
const FREE_GUESSES = 2

/** Knows when a step has to be looked at although the person has not followed its mark. */
export class StepDoubt {
  /** The last check failed, or something changed after its picture. */
  #isOwed = false
  #guesses = 0
  readonly #quiet: Countdown

  constructor(
    /** Something happened that may have been the step, or has taken its mark away. */
    private mayBeDone: boolean,
    over: () => void,
  ) {
    this.#quiet = new Countdown(over)
  }

  get isOpen(): boolean {
    return this.#isOwed || this.mayBeDone
  }

  oweCheck(): void {
    this.#isOwed = true
  }

  suspect(): void {
    this.mayBeDone = true
  }

  /** The person follows the mark after all. */
  trust(): void {
    this.mayBeDone = false
  }

  /** The person does so much else that no single thing tells of the step. */
  get isWary(): boolean {
    return this.#guesses >= FREE_GUESSES
  }

  /** A picture is taken that tells. */
  resolve({ isGuess }: { isGuess: boolean }): void {
    if (isGuess && !this.#isOwed) this.#guesses++
    this.mayBeDone = false
    this.#isOwed = false
  }

  run({ isFree, isExplained }: { isFree: boolean; isExplained: boolean }): void {
    // A check cuts short what is being said, which a guess is not worth.
    const guessMs = this.mayBeDone && isExplained ? GUESS_MS * 2 ** Math.max(0, this.#guesses + 1 - FREE_GUESSES) : null
    const ms = this.#isOwed ? STEP_TIMING.actMs : guessMs
    this.#quiet.set(isFree ? ms : null)
  }

  stop(): void {
    this.#quiet.set(null)
  }

  /** The person is not quiet yet. */
  wait(): void {
    this.#quiet.restart()
  }
}
