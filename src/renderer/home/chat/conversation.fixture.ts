import type { AnswerEntry, ChatEntry, ChecklistRow, ConversationView } from '../../../shared/history'

/** A conversation in which the questions of these turns were asked. */
export function aConversation(view: Partial<ConversationView> = {}): ConversationView {
  return { id: 'a', title: 'Why?', appName: '', lang: 'en', startedAt: 0, updatedAt: 0, entries: [], ...view }
}

export const anAsk = (turnId: number): ChatEntry => ({ kind: 'user', turnId, text: 'Why?', mode: 'guide' })

/** `steps` has a letter for each: "ddco" is done, done, current, open. */
export function anAnswer(turnId: number, steps = '', ended: AnswerEntry['ended'] = null, text = 'Because.'): AnswerEntry {
  const status = { d: 'done', c: 'current', o: 'open' } as Record<string, ChecklistRow['status']>
  const rows = Array.from(steps, (letter, index) => ({ stepId: `s${index}`, index, text: `Step ${index}`, status: status[letter] ?? 'open' }))
  return { kind: 'tovrane', turnId, text, steps: rows, ended }
}
