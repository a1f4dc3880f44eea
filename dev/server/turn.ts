import { randomUUID } from 'node:crypto'
import { setTimeout as sleep } from 'node:timers/promises'
import { parseBoardElement, type BoardElement, type BoardElementType, type ImageRef, type Lang, type ServerMessage, type Verdict } from '@tovrane/protocol'
import { speechFor } from './speech'
import { AgentTask, type TaskLine, type TaskPlan } from './task'

type ServerMessageOf<T extends ServerMessage['type']> = Extract<ServerMessage, { type: T }>
type Sentence = ServerMessageOf<'tts.sentence'>
type Step = ServerMessageOf<'step'>

export interface Area {
  x: number
  y: number
  width: number
  height: number
}

export interface SayOptions extends Pick<Sentence, 'filler' | 'mark' | 'board'> {
  /** How long the voice speaks; else as long as the text needs. 0 sends the text without sound. */
  seconds?: number
}

export interface StepOptions extends Partial<Omit<Step, 'type' | 'turnId' | 'target' | 'image'>> {
  /** Where the thing to act on is, in pixels of the screenshot. */
  at: Area
}

export interface BoardOptions {
  title: string
  heading?: string
  lines?: number
  /** What the board explains, in pixels of the screenshot. */
  subject?: Area
  /** The elements of each part, up to four parts; what an element leaves out is filled in. */
  parts: { type: BoardElementType; [field: string]: unknown }[][]
}

/** How a turn reaches the app. */
export interface TurnLine extends TaskLine {
  sendSpeech(turnId: number, mp3: Uint8Array): void
  follow(task: AgentTask): void
}

/**
 * One turn as the server answers it. Every call sends at once. When the script's function is through, `end()` follows by
 * itself. After the app's "cancel" or a lost line the calls do nothing.
 */
export class Turn {
  #sentences = 0
  #steps = 0
  readonly #end = new AbortController()

  constructor(
    readonly id: number,
    readonly lang: Lang,
    /** The screenshot that places are given on: the question's, or a step check's. */
    readonly image: ImageRef | null,
    private readonly line: TurnLine,
  ) {}

  get over(): boolean {
    return this.#end.signal.aborted
  }

  /** A spoken sentence: its text, the times of its words and its voice. */
  say(text: string, { seconds, ...extras }: SayOptions = {}): this {
    const index = this.#sentences++
    this.send({ type: 'tts.sentence', turnId: this.id, index, text, ...extras })
    const speech = speechFor(text, this.lang, seconds)
    if (this.over || speech.mp3.length === 0) return this
    this.send({ type: 'tts.words', turnId: this.id, index, words: speech.words })
    for (const piece of speech.pieces()) this.line.sendSpeech(this.id, piece)
    return this
  }

  /** A step of a walkthrough. Its words are said with `say`. */
  step({ at, ...step }: StepOptions): this {
    const image = this.#screenshot()
    const index = this.#steps++
    const words = { spoken: '', caption: '', label: '', kind: 'click', brain: true } as const
    const target = { imageId: image.id, ...at }
    return this.send({ type: 'step', turnId: this.id, stepId: `t${this.id}-s${index}`, index, ...words, ...step, target, image })
  }

  /** What the check of a step found; another `step` goes on with the walkthrough, `endGuide` ends it. */
  verdict(stepId: string, verdict: Verdict): this {
    return this.send({ type: 'step.result', turnId: this.id, stepId, verdict })
  }

  endGuide(reason: ServerMessageOf<'guide.end'>['reason'] = 'done'): this {
    return this.send({ type: 'guide.end', turnId: this.id, reason })
  }

  /** A whole board. Answers its id: a part is drawn with its sentence, `say('...', { board: { boardId, part: 0 } })`. */
  board({ title, heading = title, lines = 4, subject, parts }: BoardOptions): string {
    const image = this.#screenshot()
    const boardId = `t${this.id}-board`
    this.send({ type: 'board.open', boardId, title, heading, lines, subject: subject && { imageId: image.id, ...subject }, image })
    parts.forEach((part, index) => {
      this.send({ type: 'board.part', boardId, part: index, spoken: true, elements: part.map((element, at) => elementOf({ id: `p${index}-${at}`, ...element })) })
    })
    this.send({ type: 'board.end', boardId })
    return boardId
  }

  /** Opens a task of the agent: `await turn.task({ title: 'Rename it' }).act({ kind: 'type', text: 'Notes' })`. */
  task(plan: TaskPlan): AgentTask {
    const task = new AgentTask(randomUUID(), this.image, this.line)
    this.line.follow(task)
    this.send({ type: 'agent.plan', taskId: task.id, turnId: this.id, purpose: '', steps: [], ...plan })
    return task
  }

  fail(code: string): this {
    return this.send({ type: 'error', code, message: '', turnId: this.id })
  }

  /** Any message at all, as it stands. */
  send(message: ServerMessage): this {
    if (!this.over) this.line.send(message)
    return this
  }

  /** Waits, but no longer than the turn lives. */
  pause(ms: number): Promise<void> {
    return sleep(ms, undefined, { signal: this.#end.signal }).catch(() => {})
  }

  /** The answer is complete. */
  end(): void {
    this.send({ type: 'tts.end', turnId: this.id })
    this.drop()
  }

  /** Falls silent without a word to the app. */
  drop(): void {
    this.#end.abort()
  }

  #screenshot(): ImageRef {
    if (!this.image) throw new Error(`turn ${this.id} came without a screenshot to point at`)
    return this.image
  }
}

function elementOf(value: object): BoardElement {
  const { element, issue } = parseBoardElement(value)
  if (!element) throw new Error(`no board element: ${JSON.stringify(issue)}`)
  return element
}
