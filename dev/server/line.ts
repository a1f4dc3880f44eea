import {
  BINARY_IMAGE, BINARY_TTS_OUT, CLOSE_UPGRADE_REQUIRED, ClientMessageSchema, decodeAudioFrame, encodeAudioFrame, ERROR_CODES,
  ImageHeaderSchema, MIN_PROTOCOL_VERSION, PROTOCOL_VERSION,
  type ClientMessage, type ImageHeader, type ImageRef, type Lang, type ProtocolRange, type ServerMessage, type UsageKind,
} from '@tovrane/protocol'
import type { WebSocket } from 'ws'
import { asksToDo } from './chores'
import type { Customers } from './customers'
import type { ClientMessageOf, ServerRecord } from './record'
import { TURN_TYPES, type Script, type TurnType } from './script'
import type { AgentTask } from './task'
import type { Transcript } from './transcript'
import { Turn, type TurnLine } from './turn'

const CLOSE_TOKEN_REFUSED = 4401

/** How hellos are met: "friendly", refused with a close code, or never answered. */
export type Mood =
  | { kind: 'friendly' }
  | { kind: 'silent' }
  | { kind: 'refusesToken' }
  | { kind: 'refusesVersion'; serves: ProtocolRange }

export interface LineOffice {
  readonly record: ServerRecord
  readonly script: Script
  mood(): Mood
  /** Writes down what is said with whoever has this token; null for a token that nobody has. */
  transcriptOf(token: string | undefined): Transcript | null
  readonly customers: Customers
  /** Keeps what has changed. */
  save(): void
  /** The person wants no more of a walkthrough. */
  walkCancelled(): void
}

/** One connection of the app. */
export class Line implements TurnLine {
  #greeted = false
  #transcript: Transcript | null = null
  #lang: Lang = 'ru'
  readonly #turns = new Set<Turn>()
  readonly #tasks = new Map<string, AgentTask>()
  readonly #images = new Map<string, ImageRef>()

  constructor(
    private readonly socket: WebSocket,
    private readonly office: LineOffice,
  ) {
    office.record.add({ kind: 'opened' })
    socket.on('message', (data: Buffer, binary: boolean) => (binary ? this.#hearFrame(data) : this.#hearText(data.toString())))
    socket.on('ping', (data: Buffer) => !this.#silent && socket.pong(data))
    socket.on('close', (code) => {
      office.record.add({ kind: 'closed', code })
      for (const turn of this.#turns) turn.drop()
    })
    // The app's side may vanish in any state; the close that follows says all there is to say.
    socket.on('error', () => {})
  }

  /** Whose app it is, once it has said hello. */
  get email(): string | undefined {
    return this.#transcript?.email
  }

  get online(): boolean {
    return this.#greeted && this.socket.readyState === this.socket.OPEN
  }

  send(message: ServerMessage): void {
    this.#transcript?.say(message)
    // What the app has been told also holds after a restart.
    this.office.save()
    this.sendRaw(JSON.stringify(message))
  }

  sendRaw(data: string | Uint8Array): void {
    if (!this.#silent) this.socket.send(data)
  }

  sendSpeech(turnId: number, mp3: Uint8Array): void {
    this.sendRaw(encodeAudioFrame(BINARY_TTS_OUT, turnId, mp3))
  }

  follow(task: AgentTask): void {
    this.#tasks.set(task.id, task)
    this.#spend('agent')
  }

  imageOf(id: string): ImageRef | undefined {
    return this.#images.get(id)
  }

  /** Drops the connection without a word, as a lost network does. */
  cut(): void {
    this.socket.terminate()
  }

  close(code: number): void {
    this.socket.close(code)
  }

  get #silent(): boolean {
    return this.office.mood().kind === 'silent'
  }

  #hearFrame(frame: Buffer): void {
    try {
      if (frame[0] === BINARY_IMAGE) {
        const { header, jpeg } = readImageFrame(frame)
        this.#images.set(header.id, { id: header.id, displayId: header.displayId, width: header.width, height: header.height })
        this.office.record.add({ kind: 'image', header, jpeg })
      } else {
        const { turnId, payload } = decodeAudioFrame(frame)
        this.office.record.add({ kind: 'audio', turnId, pcm: payload })
      }
    } catch (error) {
      this.#refuse(`a frame of kind ${frame[0]}: ${String(error)}`)
    }
  }

  #hearText(text: string): void {
    const read = ClientMessageSchema.safeParse(jsonOf(text))
    if (!read.success) return this.#refuse(text)
    this.office.record.add({ kind: 'message', message: read.data })
    if (read.data.type === 'hello') this.#greet(read.data)
    else if (this.#greeted) this.#take(read.data)
    else this.send({ type: 'error', code: ERROR_CODES.helloRequired, message: '' })
  }

  #refuse(text: string): void {
    this.office.record.add({ kind: 'unreadable', text })
    this.send({ type: 'error', code: ERROR_CODES.badMessage, message: '' })
  }

  #greet(hello: ClientMessageOf<'hello'>): void {
    const mood = this.office.mood()
    if (mood.kind === 'silent') return
    const serves = mood.kind === 'refusesVersion' ? mood.serves : { min: MIN_PROTOCOL_VERSION, max: PROTOCOL_VERSION }
    if (mood.kind === 'refusesVersion' || hello.protocolVersion > serves.max) {
      this.send({ type: 'error', code: ERROR_CODES.upgradeRequired, message: '', protocol: serves })
      return this.close(CLOSE_UPGRADE_REQUIRED)
    }
    this.#transcript = mood.kind === 'refusesToken' ? null : this.office.transcriptOf(hello.accessToken)
    if (!this.#transcript) return this.close(CLOSE_TOKEN_REFUSED)
    this.#greeted = true
    this.send({ type: 'hello.ok', serverTime: new Date().toISOString() })
    this.#tellPlan()
  }

  #take(message: ClientMessage): void {
    switch (message.type) {
      case 'cancel':
        if (message.turnId === undefined) this.office.walkCancelled()
        return this.#drop(message.turnId)
      case 'agent.permission':
      case 'agent.action.result':
      case 'agent.stop':
        return this.#tasks.get(message.taskId)?.hear(message)
      default:
        if (opensTurn(message)) void this.#answer(message)
    }
  }

  async #answer(message: ClientMessageOf<TurnType>): Promise<void> {
    if ('lang' in message && message.lang) this.#lang = message.lang
    this.#drop(message.turnId)
    const turn = new Turn(message.turnId, this.#lang, screenshotOf(message), this)
    if (message.type === 'ask' && !this.#admits(message)) return void turn.end()
    this.#writeDown(message)
    this.#turns.add(turn)
    try {
      await answerWith(this.office.script, turn, message)
    } catch (error) {
      // Such as a step for a question that came without a screenshot. The next question is answered again.
      console.error(error)
      turn.fail(ERROR_CODES.aiUnavailable)
    }
    const speaks = message.type !== 'voice.start' && message.type !== 'voice.stop'
    if (speaks) turn.end()
    else if (message.type === 'voice.stop') turn.drop()
    if (turn.over) this.#turns.delete(turn)
  }

  /** Refuses a question when the plan has none left. What asks for a task counts only once that begins. */
  #admits({ turnId, text }: ClientMessageOf<'ask'>): boolean {
    const { customers } = this.office
    const email = this.email ?? ''
    const kind = asksToDo(text) ? 'agent' : 'guide'
    const isLeft = customers.hasLeft(email, kind)
    if (!isLeft) this.send({ type: 'limit', turnId, kind, reason: 'plan', status: customers.of(email).plan })
    else if (kind === 'guide') this.#spend(kind)
    return isLeft
  }

  #spend(kind: UsageKind): void {
    this.office.customers.spend(this.email ?? '', kind)
    this.#tellPlan()
  }

  #tellPlan(): void {
    this.send({ type: 'plan.status', status: this.office.customers.of(this.email ?? '').plan })
  }

  #writeDown(message: ClientMessageOf<TurnType>): void {
    const { turnId } = message
    if (message.type === 'step.done') this.#transcript?.goOn(turnId)
    const conversationId = message.type === 'ask' && this.#transcript?.ask(message)
    if (conversationId) this.send({ type: 'conversation', turnId, conversationId })
  }

  #drop(turnId: number | undefined): void {
    for (const turn of this.#turns) if (turn.id === turnId) turn.drop()
  }
}

function opensTurn(message: ClientMessage): message is ClientMessageOf<TurnType> {
  return TURN_TYPES.some((type) => type === message.type)
}

/** A switch, since only in one does the compiler see that a type's answer takes that type's message. */
function answerWith(script: Script, turn: Turn, message: ClientMessageOf<TurnType>): unknown {
  switch (message.type) {
    case 'voice.start': return script['voice.start'](turn, message)
    case 'voice.stop': return script['voice.stop'](turn, message)
    case 'ask': return script.ask(turn, message)
    case 'step.done': return script['step.done'](turn, message)
    case 'voice.sample': return script['voice.sample'](turn, message)
  }
}

function screenshotOf(message: ClientMessageOf<TurnType>): ImageRef | null {
  if (message.type === 'ask') return message.images[0] ?? null
  return message.type === 'step.done' ? message.screen : null
}

function readImageFrame(frame: Buffer): { header: ImageHeader; jpeg: Uint8Array } {
  const end = 3 + frame.readUInt16BE(1)
  return { header: ImageHeaderSchema.parse(JSON.parse(frame.toString('utf8', 3, end))), jpeg: frame.subarray(end) }
}

function jsonOf(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
