import { AgentOutcomeSchema, RequestIdSchema, TaskIdSchema } from '@tovrane/protocol'
import { z } from 'zod'
import { PermissionPromptSchema, RowAnswerSchema } from './agent-question'
import { APP_SETTINGS_SECTIONS } from './app-route'
import { noPayload, readerOf, type CoreMessage, type PageMessage } from './messages'

/** The moving lights of an assistant that does something. */
export const NOTCH_STATUSES = ['listen', 'think', 'speak', 'work'] as const
export type NotchStatus = (typeof NOTCH_STATUSES)[number]

export function isNotchStatus(state: unknown): state is NotchStatus {
  return NOTCH_STATUSES.some((status) => status === state)
}

/**
 * How far the person has come with a question: nothing is known to be read, they have the time to read it now, or they may
 * allow it.
 */
const consentSchema = z.enum(['unread', 'reading', 'ready'])
export type Consent = z.infer<typeof consentSchema>

const notchView = z.discriminatedUnion('state', [
  z.object({ state: z.enum(['rest', ...NOTCH_STATUSES]) }),
  z.object({ state: z.literal('hover'), quiet: z.boolean() }),
  /** Words that the person would not hear otherwise. `help`: a section of the settings, for which it has a button. */
  z.object({ state: z.literal('notice'), text: z.string(), help: z.enum(APP_SETTINGS_SECTIONS).optional() }),
  /** An agent's task that runs. `text`: as in a notice; empty when there is nothing. */
  z.object({ state: z.literal('task'), taskId: TaskIdSchema, title: z.string(), text: z.string() }),
  /** The agent's question before a risky action. */
  z.object({ state: z.literal('ask'), prompt: PermissionPromptSchema, consent: consentSchema }),
  /** How an agent's task has ended. */
  z.object({ state: z.literal('outcome'), title: z.string(), outcome: AgentOutcomeSchema }),
  /** The card that asks for the permission to press and type. */
  z.object({ state: z.literal('noAccess'), granted: z.boolean() }),
])
/** What the notch shows. */
export type NotchView = z.infer<typeof notchView>
export type NotchState = NotchView['state']
export const parseNotchView = readerOf(notchView)

const notchAction = z.discriminatedUnion('type', [
  z.object({ type: z.enum(['open', 'mic', 'grantAccess', 'dismiss']) }),
  z.object({ type: z.literal('settings'), section: z.enum(APP_SETTINGS_SECTIONS) }),
  z.object({ type: z.literal('quiet'), on: z.boolean() }),
  z.object({ type: z.literal('stop'), taskId: TaskIdSchema }),
  z.object({ type: z.literal('answer'), requestId: RequestIdSchema, answer: RowAnswerSchema }),
])
/** What a press on the notch asks for. */
export type NotchAction = z.infer<typeof notchAction>
export const parseNotchAction = readerOf(notchAction)

const notchPointer = z.object({ inside: z.boolean() })
/** Whether the pointer is inside what the notch draws. */
export type NotchPointer = z.infer<typeof notchPointer>
export const parseNotchPointer = readerOf(notchPointer)

const questionShown = z.object({ requestId: RequestIdSchema, whole: z.boolean() })
/** A question has been drawn; `whole` when nothing of it is cut off. */
export type QuestionShown = z.infer<typeof questionShown>

/** What the core tells the notch's page. */
export const notchMessages = {
  view: { name: 'tovrane:notch.view', read: parseNotchView },
  /** Never inside: the core has taken the mouse away by itself. */
  pointer: { name: 'tovrane:notch.pointerLeft', read: parseNotchPointer },
} satisfies Record<string, CoreMessage<{}>>

/** What the notch's page tells the core. */
export const notchReports = {
  /** The page listens for views now. */
  ready: { name: 'tovrane:notch.ready', from: ['notch'], read: noPayload },
  pointer: { name: 'tovrane:notch.pointer', from: ['notch'], read: parseNotchPointer },
  questionShown: { name: 'tovrane:notch.questionShown', from: ['notch'], read: readerOf(questionShown) },
  action: { name: 'tovrane:notch.action', from: ['notch'], read: parseNotchAction },
} satisfies Record<string, PageMessage<{}>>
