import type { Sharp } from 'sharp'
import { desktop } from '../computer/desktop'
import { hasDisplay } from '../computer/host'
import { input } from '../computer/input'
import { surfaces } from '../computer/surfaces'

/** What a press or a key has set going has come to rest by then. */
const REST_MS = 1000

/**
 * Keeps the last picture of the person's windows for as long as nobody touches them: the app's own windows have to go
 * out of sight for a new one, which a person sees as blinking.
 */
export class StillPicture {
  #last: { picture: Sharp; key: string; at: number } | null = null
  #touchedAt = 0

  constructor(private readonly isLeftOut: (window: number) => boolean) {
    const touch = () => (this.#touchedAt = performance.now())
    input.on('key', touch)
    input.on('wheel', touch)
    input.on('pointer', ({ type }) => type !== 'move' && touch())
  }

  async of(scale: number, take: () => Promise<Sharp>): Promise<Sharp> {
    const isSeen = hasDisplay() || !desktop.pageIsOwn
    const windows = [...surfaces()].filter(({ id, visible, opacity }) => visible && opacity > 0 && !this.isLeftOut(id))
    const key = JSON.stringify([scale, ...windows.map(({ id, z, bounds }) => [id, z, bounds])])
    const last = this.#last
    if (isSeen && last?.key === key && last.at > this.#touchedAt + REST_MS) return last.picture
    const at = performance.now()
    const picture = await take()
    this.#last = { picture, key, at }
    return picture
  }
}
