import type { AnswerEntry, ChecklistRow, ConversationSummary, ConversationView } from '../../../shared/history'

/** What has come of an answer. `n` is the step under way, counted from 1. */
export type ResultStatus = { kind: 'answer' | 'done' | 'stopped' } | { kind: 'step'; n: number; total: number }

export interface ResultCard {
  id: string
  title: string
  app: string
  at: number
  /** The last answer. */
  text: string
  steps: ChecklistRow[]
  status: ResultStatus | null
}

const CARDS = 3
const CARD_ROWS = 4

/** Only the newest conversation's walkthrough can still be `live`: a later question ends one without a word. */
export function resultStatus(answer: AnswerEntry | null, live: boolean): ResultStatus | null {
  if (!answer) return null
  const { steps, text, ended } = answer
  const total = steps.length
  if (total === 0) return text ? { kind: 'answer' } : null
  const done = steps.filter(({ status }) => status === 'done').length
  if (ended === 'done' || done === total) return { kind: 'done' }
  if (ended === 'failed' || !live) return { kind: 'stopped' }
  const current = steps.findIndex(({ status }) => status === 'current')
  return { kind: 'step', n: current < 0 ? done + 1 : current + 1, total }
}

/** The steps that a card has room for, around the one under way. */
export function stepWindow(steps: readonly ChecklistRow[], max = CARD_ROWS): ChecklistRow[] {
  const current = steps.findIndex(({ status }) => status === 'current')
  const anchor = current < 0 ? steps.findLastIndex(({ status }) => status === 'done') : current
  const start = Math.max(0, Math.min(anchor - 2, steps.length - max))
  return steps.slice(start, start + max)
}

/** The latest conversations, with what is known of each. */
export function resultCards(conversations: readonly ConversationSummary[], views: ReadonlyMap<string, ConversationView>): ResultCard[] {
  return conversations.slice(0, CARDS).map((conversation, place) => {
    const view = views.get(conversation.id)
    const answer = view?.entries.findLast((entry) => entry.kind === 'tovrane') ?? null
    return {
      id: conversation.id,
      title: view?.title ?? conversation.title,
      app: conversation.appName,
      at: conversation.updatedAt,
      text: answer?.text ?? '',
      steps: stepWindow(answer?.steps ?? []),
      status: resultStatus(answer, place === 0),
    }
  })
}
