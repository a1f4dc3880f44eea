import { after } from '../../clock'

/** A wait that somebody may derive anew at any time: it goes on for as long as the same time is asked for. */
export class Countdown {
  #ms: number | null = null
  #callOff = () => {}

  constructor(private readonly over: () => void) {}

  /** Null ends it. After it has run out, the next call begins it again. */
  set(ms: number | null): void {
    if (ms === this.#ms) return
    this.#callOff()
    this.#ms = ms
    if (ms === null) return
    this.#callOff = after(ms, () => {
      this.#ms = null
      this.over()
    })
  }

  /** Begins the same wait again, if there is one. */
  restart(): void {
    const ms = this.#ms
    this.set(null)
    this.set(ms)
  }
}
