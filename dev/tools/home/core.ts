import type { CoreMessage, PageCall, PageMessage } from '../../../src/shared/messages'

type Listener = (payload: unknown) => void

/** Stands in for the core: it gives Home's page prepared answers, and tells it what a scene says. */
export class SheetCore {
  readonly #answers = new Map<string, (payload: never) => unknown>()
  readonly #hearers = new Map<string, (payload: never) => void>()
  readonly #listeners = new Map<string, Set<Listener>>()

  answer<T extends {}, Answer>({ name }: PageCall<T, Answer>, answer: (payload: T) => Answer | Promise<Answer>): this {
    this.#answers.set(name, answer)
    return this
  }

  /** Calls back when the page sends this. */
  hear<T extends {}>({ name }: PageMessage<T>, callback: (payload: T) => void): this {
    this.#hearers.set(name, callback)
    return this
  }

  tell<T extends {}>({ name }: CoreMessage<T>, payload: T): void {
    for (const listener of this.#listeners.get(name) ?? []) listener(structuredClone(payload))
  }

  /** What the page finds in place of the bridge. */
  readonly api = {
    on: (name: string, listener: Listener) => {
      const listeners = this.#listeners.get(name) ?? new Set()
      this.#listeners.set(name, listeners.add(listener))
      return () => void listeners.delete(listener)
    },
    send: (name: string, payload?: unknown) => this.#hearers.get(name)?.(payload as never),
    invoke: async (name: string, payload?: unknown) => {
      const answer = this.#answers.get(name)
      // Like a core that has not answered yet.
      return answer ? structuredClone(await answer(payload as never)) : new Promise(() => {})
    },
  }
}
