import { ClientMessageSchema, parseServerMessage, type ClientMessage, type ServerMessage } from '@tovrane/protocol'
import { z } from 'zod'
import type { PersonHistory } from './person-history'

type Ask = Extract<ClientMessage, { type: 'ask' }>

const FeedSchema = z.object({
  sent: z.array(ClientMessageSchema.refine((message): message is Ask => message.type === 'ask')).default([]),
  received: z.array(z.unknown()).default([]),
})

/** Lets a test run write into the history as if it had asked and been answered: all of what it gives, or nothing. */
export function feedHistory(history: PersonHistory, input: unknown): void {
  const { sent, received } = readFeed(input)
  for (const ask of sent) history.onAskSent({ ...ask, appName: ask.context.appName })
  for (const message of received) history.onServerMessage(message)
}

function readFeed(input: unknown = {}): { sent: Ask[]; received: ServerMessage[] } {
  try {
    const { sent, received } = FeedSchema.parse(input ?? {})
    return { sent, received: received.map(parseServerMessage) }
  } catch {
    throw new Error('historyFeed: sent takes ask messages, received server messages')
  }
}
