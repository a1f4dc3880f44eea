import type { ClientMessage, ImageHeader } from '@tovrane/protocol'

export type ClientType = ClientMessage['type']
export type ClientMessageOf<T extends ClientType> = Extract<ClientMessage, { type: T }>

/** One thing that reached the server. */
export type Heard =
  | { kind: 'opened' }
  | { kind: 'message'; message: ClientMessage }
  /** A message or frame that breaks the protocol. */
  | { kind: 'unreadable'; text: string }
  | { kind: 'audio'; turnId: number; pcm: Uint8Array }
  | { kind: 'image'; header: ImageHeader; jpeg: Uint8Array }
  | { kind: 'http'; method: string; path: string; body: unknown; status: number }
  | { kind: 'closed'; code: number }

/** Everything the server received, in order, over all connections and restarts. */
export class ServerRecord {
  /** How long a test waits for what the server is to hear. */
  patienceMs = 120_000
  readonly #heard: Heard[] = []
  readonly #taken = new Map<ClientType, number>()
  readonly #watchers = new Set<() => void>()

  get all(): readonly Heard[] {
    return this.#heard
  }

  messages<T extends ClientType>(type: T): ClientMessageOf<T>[] {
    return this.#heard.flatMap((heard) => (heard.kind === 'message' && isOfType(heard.message, type) ? [heard.message] : []))
  }

  images(): Extract<Heard, { kind: 'image' }>[] {
    return this.#heard.filter((heard) => heard.kind === 'image')
  }

  calls(path: string): Extract<Heard, { kind: 'http' }>[] {
    return this.#heard.filter((heard) => heard.kind === 'http').filter((call) => call.path === path)
  }

  /** The microphone's sound of one turn, 16 kHz 16-bit mono, in one piece. */
  sound(turnId: number): Uint8Array {
    return Buffer.concat(this.#heard.flatMap((heard) => (heard.kind === 'audio' && heard.turnId === turnId ? [heard.pcm] : [])))
  }

  /**
   * The next message of a type, waiting for it if need be. Each call goes on where the last one for that type ended, so
   * a test reads the conversation in order: `const ask = await server.record.next('ask')`.
   */
  async next<T extends ClientType>(type: T, waitMs = this.patienceMs): Promise<ClientMessageOf<T>> {
    const place = this.#taken.get(type) ?? 0
    this.#taken.set(type, place + 1)
    return this.until(() => this.messages(type)[place], `"${type}" number ${place + 1}`, waitMs)
  }

  /** Waits until `look` finds something among what was heard. */
  async until<Found>(look: () => Found | undefined | null | false, what = 'what the test waits for', waitMs = this.patienceMs): Promise<Found> {
    const found = look()
    if (found) return found
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.#watchers.delete(watch)
        reject(new Error(`the server did not hear ${what} within ${waitMs} ms; it heard: ${this.#summary()}`))
      }, waitMs)
      const watch = (): void => {
        const now = look()
        if (!now) return
        clearTimeout(timer)
        this.#watchers.delete(watch)
        resolve(now)
      }
      this.#watchers.add(watch)
    })
  }

  add(heard: Heard): void {
    this.#heard.push(heard)
    for (const watch of this.#watchers) watch()
  }

  #summary(): string {
    const words = this.#heard.filter((heard) => heard.kind !== 'audio').map(wordOf)
    return words.slice(-20).join(', ') || 'nothing'
  }
}

function isOfType<T extends ClientType>(message: ClientMessage, type: T): message is ClientMessageOf<T> {
  return message.type === type
}

function wordOf(heard: Heard): string {
  if (heard.kind === 'message') return heard.message.type
  if (heard.kind === 'http') return `${heard.method} ${heard.path} (${heard.status})`
  return heard.kind
}
