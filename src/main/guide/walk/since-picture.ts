import type { TurnId } from '@tovrane/protocol'
import type { OpenWindowsRead, ReadOpenWindows } from '../../capture'
import type { PersonInput } from './step-acts'

/** What the server cannot know when it answers: it judges a picture, and the person and their windows go on. */
export class SincePicture {
  #windows: OpenWindowsRead | null = null
  #inputs: PersonInput[] = []
  #isAhead = false

  constructor(
    private readonly turnId: TurnId,
    read: ReadOpenWindows,
  ) {
    void read().then((windows) => (this.#windows = windows))
  }

  /** Those that were open when that turn's picture was taken, if anybody read them. */
  windows(turnId: TurnId): OpenWindowsRead | null {
    return turnId === this.turnId ? this.#windows : null
  }

  note(input: PersonInput): void {
    this.#inputs.push(input)
  }

  /** What nobody has heeded yet. */
  takeInputs(): PersonInput[] {
    return this.#inputs.splice(0)
  }

  /** The person went on by keys, which may have done the next step as well. */
  get isAhead(): boolean {
    return this.#isAhead
  }

  /** The clicks of somebody who is ahead of the lesson may be on the next step; their keys tell less. */
  forNextStep(): this {
    this.#isAhead = this.#inputs.some(({ kind, own }) => !own && (kind === 'key' || kind === 'command'))
    this.#inputs = this.#inputs.filter(({ kind }) => kind === 'button' || kind === 'wheel')
    return this
  }
}
