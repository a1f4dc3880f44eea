import { cutToUnits, HISTORY_API_LIMITS, type ServerMessage, type TurnId } from '@tovrane/protocol'
import type { AnswerEntry, ChecklistRow } from '../../shared/history'

const { answerChars, stepChars } = HISTORY_API_LIMITS
const MOST_STEPS = 50

type Step = Extract<ServerMessage, { type: 'step' }>
type Verdict = Extract<ServerMessage, { type: 'step.result' }>
type End = NonNullable<AnswerEntry['ended']>

/** The answer to one question, as far as it has been heard: what was said, and the steps that it led through. */
export class Answer {
  #text = ''
  /** By rising index. */
  #sentences: { index: number; text: string }[] = []
  /** By rising index. */
  #steps: ChecklistRow[] = []
  #ended: End | null = null
  #isOver = false
  /** The turns of the person's clicks, and the index here of the first sentence said in each. */
  readonly #clicks = new Map<TurnId, number | null>()
  /** The step that came without words; the next sentence gives them. */
  #wordless: number | null = null

  constructor(readonly turnId: TurnId) {}

  /** Whether its walkthrough is under way. */
  get leads(): boolean {
    return this.#steps.length > 0 && this.#ended === null
  }

  hasTurn(turnId: TurnId): boolean {
    return turnId === this.turnId || this.#clicks.has(turnId)
  }

  entry(): AnswerEntry {
    const ended = this.#ended ?? (this.#isOver && this.#isEmpty ? 'failed' : null)
    return { kind: 'tovrane', turnId: this.turnId, text: this.#text, steps: this.#steps, ended }
  }

  /** Each of these answers whether anything changed. */
  say(turnId: TurnId, index: number, spoken: string): boolean {
    const text = cutToUnits(spoken.trim(), answerChars)
    if (text === '') return false
    const sentence = { index: this.#begin(turnId) + index, text }
    this.#sentences = fitting(inOrder(this.#sentences, sentence))
    this.#text = cutToUnits(this.#sentences.map(({ text }) => text).join(' '), answerChars)
    if (this.#wordless !== null) this.#change(this.#wordless, { text: cutToUnits(text, stepChars) })
    this.#wordless = null
    return true
  }

  show({ turnId, stepId, index, caption, spoken, label }: Step): boolean {
    if (index >= MOST_STEPS) return false
    this.#follow(turnId)
    const words = [caption, spoken, label].map((text) => text.trim()).find((text) => text !== '') ?? ''
    const passed = this.#steps.map((row): ChecklistRow =>
      row.index < index && row.status === 'current' ? { ...row, status: 'done' } : row,
    )
    this.#steps = inOrder(passed, { stepId, index, text: cutToUnits(words, stepChars), status: 'current' })
    this.#wordless = words === '' ? index : null
    return true
  }

  judge({ turnId, stepId, verdict }: Verdict): boolean {
    this.#follow(turnId)
    const row = this.#steps.find((step) => step.stepId === stepId)
    if (verdict !== 'done' || !row || row.status === 'done') return false
    this.#change(row.index, { status: 'done' })
    return true
  }

  /** Nobody waits for it any more. */
  over(): boolean {
    this.#isOver = true
    return this.#isEmpty
  }

  /** The first end counts. */
  end(reason: End): boolean {
    if (this.#ended) return false
    this.#ended = reason
    // Several, when it has gone back a step.
    if (reason === 'failed') {
      this.#steps = this.#steps.map((row) => (row.status === 'current' ? { ...row, status: 'open' } : row))
    }
    return true
  }

  get #isEmpty(): boolean {
    return this.#text === '' && this.#steps.length === 0
  }

  #follow(turnId: TurnId): void {
    if (!this.hasTurn(turnId)) this.#clicks.set(turnId, null)
  }

  /** Where a turn's sentences begin: those of a click come after all that was said before. */
  #begin(turnId: TurnId): number {
    if (turnId === this.turnId) return 0
    const known = this.#clicks.get(turnId)
    const begin = known ?? (this.#sentences.at(-1)?.index ?? -1) + 1
    this.#clicks.set(turnId, begin)
    return begin
  }

  #change(index: number, change: Partial<ChecklistRow>): void {
    this.#steps = this.#steps.map((row) => (row.index === index ? { ...row, ...change } : row))
  }
}

/** With one more at its place, where it takes that of a former one. */
function inOrder<Item extends { index: number }>(items: readonly Item[], added: Item): Item[] {
  return [...items.filter(({ index }) => index !== added.index), added].toSorted((a, b) => a.index - b.index)
}

/** Without the sentences behind the one that fills the answer. */
function fitting<Sentence extends { text: string }>(sentences: Sentence[]): Sentence[] {
  let length = -1
  const last = sentences.findIndex(({ text }) => (length += text.length + 1) >= answerChars)
  return last < 0 ? sentences : sentences.slice(0, last + 1)
}
