import { cutToUnits, HISTORY_API_LIMITS, type ServerMessage, type TurnId } from '@tovrane/protocol'
import type { ChatEntry, ConversationSummary, ConversationView } from '../../shared/history'
import type { Asked } from '../questions'
import { Answer } from './answer'

/** A question after that long without one opens a new conversation. */
const IDLE_MS = 600_000
/** More than anybody asks in one sitting. */
const MOST_QUESTIONS = 1000

interface Question {
  text: string
  answer: Answer
}

interface Conversation {
  summary: ConversationSummary
  /** As `elapsed` counts. */
  lastAskAt: number
  /** Oldest first. */
  questions: Question[]
}

export interface LogPorts {
  /** The wall clock, in milliseconds. */
  now(): number
  /** The time of the latest change that is known, here or on another device. */
  latestChange(): number
  /** Milliseconds on a clock that nobody sets. */
  elapsed(): number
  newId(): string
  /** After each change. */
  changed(): void
}

/** What was asked and answered since the app started. It is never written to disk. */
export class ConversationLog {
  /** Oldest first. */
  #conversations: Conversation[] = []
  /** The newest question's answer, the only one whose walkthrough can go on. None once it was deleted. */
  #latest: Answer | null = null
  /** A typed question that waits for its screenshot, and the conversation that it goes into, as if it were there. */
  #coming: { question: Asked; into: ConversationSummary } | null = null

  constructor(private readonly ports: LogPorts) {}

  /** Newest first. */
  get summaries(): ConversationSummary[] {
    const summaries = this.#conversations.map(({ summary }) => summary).toReversed()
    const into = this.#coming?.into
    return into ? [into, ...summaries.filter(({ id }) => id !== into.id)] : summaries
  }

  conversation(id: string): ConversationView | null {
    const found = this.#find(id)
    const coming = this.#coming?.into.id === id ? this.#coming : null
    const summary = coming?.into ?? found?.summary
    if (!summary) return null
    const entries = found?.questions.flatMap(({ text, answer }) => [questionEntry(answer.turnId, text), answer.entry()]) ?? []
    if (coming) entries.push(questionEntry(coming.question.turnId, coming.question.text))
    return { ...summary, entries }
  }

  hasTurn(turnId: TurnId): boolean {
    return this.#askedIn(turnId) !== null
  }

  /** A typed question is on its way out. The person sees it at once. */
  onAsking(question: Asked): void {
    // The one before it will have no answer, like any that a newer one has cut short.
    if (this.#coming) this.#record(this.#coming.question)
    const summary = this.#goingOn()?.summary ?? this.#opened(question)
    this.#coming = { question, into: this.#changedNow(summary) }
    this.ports.changed()
  }

  /** Takes back a typed question that was never written, and answers what it was. */
  takeBack(turnId: TurnId): { text: string; from: string } | null {
    if (this.#coming?.question.turnId !== turnId) return null
    const { question, into } = this.#coming
    this.#coming = null
    return { text: question.text, from: into.id }
  }

  /** A question was written to the server. */
  onAskSent(question: Asked): void {
    this.#record(question)
  }

  onServerMessage(message: ServerMessage): void {
    switch (message.type) {
      case 'tts.sentence':
        if (message.filler) return
        return this.#change(this.#spokenIn(message.turnId), (answer) => answer.say(message.turnId, message.index, message.text))
      case 'step':
        return this.#change(this.#ledIn(message.turnId), (answer) => answer.show(message))
      case 'step.result':
        return this.#change(this.#ledIn(message.turnId), (answer) => answer.judge(message))
      case 'guide.end':
        return this.#change(this.#ledIn(message.turnId), (answer) => answer.end(message.reason))
      case 'limit':
        if (message.turnId === undefined || message.kind !== 'guide') return
        return this.#change(this.#askedIn(message.turnId), (answer) => answer.end('refused'))
    }
  }

  /** What has not come of a question's answer by now was lost or refused. */
  onTurnEnd(turnId: TurnId): void {
    this.#change(this.#askedIn(turnId), (answer) => answer.over())
  }

  /** The walkthrough under way has left the screen before its end. */
  onWalkLeft(): void {
    if (this.#latest?.leads) this.#change(this.#latest, (answer) => answer.end('failed'))
  }

  clear(): void {
    this.#conversations = []
    this.#coming = null
    this.#latest = null
    this.ports.changed()
  }

  /** Makes one conversation of two. The newer one keeps its id, since the person may be in it. */
  join(newerId: string, olderId: string): void {
    const [newer, older] = [this.#find(newerId), this.#find(olderId)]
    if (!newer || !older) return
    const { id, updatedAt } = newer.summary
    newer.summary = { ...older.summary, id, updatedAt }
    newer.questions = [...older.questions, ...newer.questions].slice(-MOST_QUESTIONS)
    this.#conversations = this.#conversations.filter((conversation) => conversation !== older)
  }

  remove(id: string): void {
    if (this.#coming?.into.id === id) this.#coming = null
    const found = this.#find(id)
    this.#conversations = this.#conversations.filter((conversation) => conversation !== found)
    if (found?.questions.some(({ answer }) => answer === this.#latest)) this.#latest = null
    this.ports.changed()
  }

  #record(question: Asked): void {
    const { into } = (this.#coming?.question.turnId === question.turnId && this.#coming) || {}
    this.#coming = null
    let conversation = into ? this.#find(into.id) : this.#goingOn()
    if (!conversation) {
      conversation = { summary: { ...(into ?? this.#opened(question)), appName: question.appName }, lastAskAt: 0, questions: [] }
      this.#conversations = [...this.#conversations, conversation].slice(-HISTORY_API_LIMITS.conversations)
    }
    // A new question takes the place of a walkthrough.
    if (this.#latest?.leads) this.#latest.end('failed')
    this.#latest = new Answer(question.turnId)
    conversation.lastAskAt = this.ports.elapsed()
    conversation.questions = [...conversation.questions, { text: question.text.trim(), answer: this.#latest }].slice(-MOST_QUESTIONS)
    this.#touch(conversation)
  }

  /** The conversation that a question joins now. */
  #goingOn(): Conversation | undefined {
    const newest = this.#conversations.at(-1)
    return newest && this.ports.elapsed() - newest.lastAskAt < IDLE_MS ? newest : undefined
  }

  /** The conversation that a question opens. */
  #opened({ text, lang }: Asked): ConversationSummary {
    const now = this.ports.now()
    const title = cutToUnits(text.trim(), HISTORY_API_LIMITS.titleChars)
    return { id: this.ports.newId(), title, appName: '', lang, startedAt: now, updatedAt: now }
  }

  #find(id: string): Conversation | undefined {
    return this.#conversations.find(({ summary }) => summary.id === id)
  }

  #askedIn(turnId: TurnId): Answer | null {
    for (const { questions } of this.#conversations.toReversed()) {
      const asked = questions.findLast(({ answer }) => answer.turnId === turnId)
      if (asked) return asked.answer
    }
    return null
  }

  #spokenIn(turnId: TurnId): Answer | null {
    return this.#askedIn(turnId) ?? (this.#latest?.hasTurn(turnId) ? this.#latest : null)
  }

  /** A click's turn belongs to the walkthrough under way, unless a newer question has begun another since. */
  #ledIn(turnId: TurnId): Answer | null {
    const asked = this.#askedIn(turnId)
    if (asked) return asked
    const latest = this.#latest
    return latest?.leads && turnId > latest.turnId ? latest : null
  }

  #change(answer: Answer | null, change: (answer: Answer) => boolean): void {
    const conversation = this.#conversations.findLast(({ questions }) => questions.some((one) => one.answer === answer))
    if (answer && conversation && change(answer)) this.#touch(conversation)
  }

  #touch(conversation: Conversation): void {
    conversation.summary = this.#changedNow(conversation.summary)
    this.ports.changed()
  }

  /** What happens now is the newest of all, also by a clock that is slow or was set back. */
  #changedNow(summary: ConversationSummary): ConversationSummary {
    return { ...summary, updatedAt: Math.max(this.ports.now(), this.ports.latestChange()) }
  }
}

const questionEntry = (turnId: TurnId, text: string): ChatEntry => ({ kind: 'user', turnId, text: text.trim(), mode: 'guide' })
