import type { CoreMessage, CoreState, PageCall, PageMessage } from '../../shared/messages'

/** The one door to the core, put there by the page bridge before the page runs. */
interface TovraneApi {
  on(name: string, callback: (payload: unknown) => void): () => void
  send(name: string, payload?: unknown): void
  invoke(name: string, payload?: unknown): Promise<unknown>
}

declare global {
  interface Window {
    readonly tovrane: TovraneApi
  }
}

export function sendToCore<T extends {}>(message: PageMessage<T>, payload: T): void {
  window.tovrane.send(message.name, payload)
}

/** Asks the core. Rejects when the core fails the call; what it answers is the core's own and needs no second reading. */
export function askCore<T extends {}, Answer>(call: PageCall<T, Answer>, payload: T): Promise<Answer> {
  return window.tovrane.invoke(call.name, payload) as Promise<Answer>
}

/** Hears what the core tells this page, all but a payload that does not read. Returns what stops listening. */
export function onCoreMessage<T extends {}>(message: CoreMessage<T>, callback: (payload: T) => void): () => void {
  return window.tovrane.on(message.name, (raw) => {
    const payload = message.read(raw)
    if (payload === null) reportUnreadable(message)
    else callback(payload)
  })
}

/** The two sides of a message disagree, which otherwise only shows in what does not happen. */
export function reportUnreadable({ name }: CoreMessage<{}>): void {
  window.reportError(new TypeError(`the core's message ${name} does not read`))
}

/** Gives what the core has now and after every change. The answer to the question is older than any change heard since. */
export function followCore<T extends {}>(state: CoreState<T>, show: (value: T) => void): () => void {
  let outrun = false
  const stop = onCoreMessage(state.changed, (value) => {
    outrun = true
    show(value)
  })
  askCore(state, true).then(
    (answer) => {
      const value = outrun ? null : state.changed.read(answer)
      if (value !== null) show(value)
    },
    () => {},
  )
  return () => {
    outrun = true
    stop()
  }
}
