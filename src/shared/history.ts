import { ClientLangSchema, TurnIdSchema } from '@tovrane/protocol'
import { z } from 'zod'

const time = z.int().min(0)

/** A conversation as the list shows it. Times in milliseconds since the epoch. */
export const ConversationSummarySchema = z.object({
  id: z.string(),
  /** The question that opened it. */
  title: z.string(),
  /** The app in front when that was asked; may be empty. */
  appName: z.string(),
  lang: ClientLangSchema,
  startedAt: time,
  updatedAt: time,
})
export type ConversationSummary = z.infer<typeof ConversationSummarySchema>

/** One step of an answer's walkthrough. */
export const ChecklistRowSchema = z.object({
  stepId: z.string(),
  index: z.int().min(0),
  text: z.string(),
  status: z.enum(['done', 'current', 'open']),
})
export type ChecklistRow = z.infer<typeof ChecklistRowSchema>

/** A question, or the answer to the question of the same turn. */
export const ChatEntrySchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('user'), turnId: TurnIdSchema, text: z.string(), mode: z.enum(['guide', 'agent']) }),
  z.object({
    kind: z.literal('tovrane'),
    turnId: TurnIdSchema,
    text: z.string(),
    /** By rising index. */
    steps: z.array(ChecklistRowSchema),
    /** How the walkthrough ended; null while it has not. Or the limit that was in the request's way. */
    ended: z.enum(['done', 'failed', 'questionLimit', 'taskLimit']).nullable(),
  }),
])
export type ChatEntry = z.infer<typeof ChatEntrySchema>
export type AnswerEntry = Extract<ChatEntry, { kind: 'tovrane' }>

export const HistorySnapshotSchema = z.object({
  /** Newest first. */
  conversations: z.array(ConversationSummarySchema),
  /** Older ones can be asked for. */
  more: z.boolean().optional(),
  /** The stored conversations have not been read yet: an empty list does not mean that there are none. */
  unread: z.boolean().optional(),
})
export type HistorySnapshot = z.infer<typeof HistorySnapshotSchema>

export const ConversationViewSchema = ConversationSummarySchema.extend({
  /** Oldest first. */
  entries: z.array(ChatEntrySchema),
  /** Earlier entries can be asked for. */
  earlier: z.boolean().optional(),
})
export type ConversationView = z.infer<typeof ConversationViewSchema>
