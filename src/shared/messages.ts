import type { WindowEntry } from './window-entry'

/**
 * The messages between the core and the pages. Each is described once, here in `src/shared` beside the records of its
 * area; the core registers it with `onPageMessage` or `answerPage` and the pages use it with `sendToCore` or `askCore`,
 * so both sides agree on the name, the payload and who may send it.
 */
export type ChannelName = `tovrane:${string}`

/** Gives the payload in its own type, or null when it is malformed: no payload can be null itself. Never throws. */
export type PayloadReader<T extends {}> = (payload: unknown) => T | null

/** Which windows may send a message. Only what answers the asking page with what every page may know is for "any". */
export type AllowedSenders = readonly WindowEntry[] | 'any'

/** A page tells the core something and waits for no answer. From anyone else, or malformed, it is dropped without a word. */
export interface PageMessage<T extends {}> {
  readonly name: ChannelName
  readonly from: AllowedSenders
  readonly read: PayloadReader<T>
}

/** A page asks the core and waits. Who may not ask, or asks with a malformed payload, gets the refusal. */
export interface PageCall<T extends {}, Answer> extends PageMessage<T> {
  readonly refusal: Refusal<Answer>
}

/**
 * What a refused call gets: a fixed answer, or a failure with a fixed text. Never data. `malformed` is the text for the
 * right page with a payload that does not read, where that has one of its own.
 */
export type Refusal<Answer> = { readonly answer: Answer } | { readonly error: string; readonly malformed?: string }

/** The core tells pages something. */
export interface CoreMessage<T extends {}> {
  readonly name: ChannelName
  readonly read: PayloadReader<T>
}

/** Something that the core knows and pages follow: a page asks for it once, and then hears each change. */
export interface CoreState<T extends {}> extends PageCall<true, T> {
  readonly changed: CoreMessage<T>
}

interface CoreStateDescription<T extends {}> {
  readonly name: ChannelName
  /** Which windows may ask for it. */
  readonly from: AllowedSenders
  readonly read: PayloadReader<T>
  readonly refusal: Refusal<NoInfer<T>>
}

export function coreState<T extends {}>({ name, from, read, refusal }: CoreStateDescription<T>): CoreState<T> {
  return { name: `${name}.read`, from, read: noPayload, refusal, changed: { name: `${name}.changed`, read } }
}

/** The reader of a message that carries no payload. */
export const noPayload: PayloadReader<true> = () => true

/** A reader from a schema. */
export function readerOf<T extends {}>(schema: { safeParse(value: unknown): { success: true; data: T } | { success: false } }): PayloadReader<T> {
  return (payload) => {
    const read = schema.safeParse(payload)
    return read.success ? read.data : null
  }
}
