import type { ServerMessage, SpokenWord, TurnId } from '@tovrane/protocol'
import type { NetStatus } from '../../../shared/net-status'
import { after } from '../../clock'
import type { ChordHold } from '../../voice'
import { MarkTally } from '../marks/mark-tally'
import { MarkSlot } from './mark-slot'
import type { GuidePorts } from './ports'
import { SincePicture } from './since-picture'
import { isShownStep, parkedLabel, placeStep, type WalkStep } from './step'
import type { Interruption, PersonInput } from './step-acts'
import { StepRun } from './step-run'
import type { Cause } from './step-stage'

/** Nobody is led through anything any more when so long nothing came of a step. */
const WALK_IDLE_MS = 600_000

interface Walk {
  readonly step: StepRun
  /** Those that the server may end it in. */
  readonly turns: Set<TurnId>
  readonly tally: MarkTally
  isInputAsked: boolean
  callOffIdle(): void
}

/**
 * Leads the person through a task, one step at a time: shows where to act, sees that they have, has the server look at
 * what came of it, and goes on with what that says.
 */
export class GuideController {
  #walk: Walk | null = null
  #hold: ChordHold | null = null
  #composer: { isOpen: boolean; turnId: TurnId | null } = { isOpen: false, turnId: null }
  /** The last question that went out. */
  #askedTurn: TurnId = 0
  #sinceAsk = new SincePicture(0, async () => null)
  #newestTurn: TurnId = 0
  #endedTurn: TurnId = 0
  /** Steps of earlier turns come too late. */
  #firstTurn: TurnId = 0
  readonly #slot: MarkSlot

  constructor(private readonly ports: GuidePorts) {
    this.#slot = new MarkSlot(ports.overlay)
  }

  get walkLive(): boolean {
    return this.#walk !== null
  }

  /** The person types a question, or it is on its way. */
  get waitsForComposer(): boolean {
    return this.#composer.isOpen || this.#composer.turnId !== null
  }

  onServerMessage(message: ServerMessage): void {
    switch (message.type) {
      case 'step':
        return this.#onStep(message)
      case 'step.result':
        return this.#onResult(message)
      case 'tts.sentence':
        if (this.#walk?.step.leavesUnsaid(message.turnId)) this.ports.endAnswerTurn(message.turnId, true)
        return
      case 'guide.end':
        if (this.#walk?.turns.has(message.turnId)) this.#end(`guide.end ${message.reason}`)
    }
  }

  /** The person wants no more of it. */
  onEscape(): void {
    this.#firstTurn = this.#newestTurn + 1
    if (!this.#walk) return
    this.ports.send({ type: 'cancel' })
    this.#end('esc')
  }

  onUserInput(input: PersonInput): void {
    this.#walk?.step.input(input)
  }

  onHold(hold: ChordHold): void {
    this.#hold = hold
    if (hold.phase === 'asking' && hold.turnId !== null) this.#dropStepsBefore(hold.turnId)
    this.#interrupt()
  }

  composerOpened(): void {
    this.#composer = { isOpen: true, turnId: null }
    this.#interrupt()
  }

  /** `sentTurnId` is the question that the composer closed with, if any. */
  composerClosed(sentTurnId: TurnId | null): void {
    this.#composer = { isOpen: false, turnId: sentTurnId }
    this.#interrupt()
  }

  onAskSent(turnId: TurnId): void {
    this.#askedTurn = turnId
    this.#sinceAsk = new SincePicture(turnId, this.ports.openWindows)
    if (this.#composer.turnId === turnId) this.#composer.turnId = null
    this.#dropStepsBefore(turnId)
    this.#end('new question')
  }

  onSentencePlaying(turnId: TurnId, index: number): void {
    this.#walk?.step.sentencePlaying(turnId, index)
  }

  onSentenceWords(turnId: TurnId, index: number, text: string, words: readonly SpokenWord[]): void {
    this.#walk?.step.sentenceWords(turnId, index, text, words)
  }

  onAnswerPlayed(turnId: TurnId): void {
    this.#walk?.step.answerPlayed(turnId)
  }

  onTurnEnd(turnId: TurnId): void {
    this.#endedTurn = turnId
    if (this.#composer.turnId === turnId) {
      this.#composer.turnId = null
      this.#interrupt()
    }
    this.#walk?.step.turnEnd(turnId)
    if (this.#walk?.step.waitsForNext(turnId)) this.#end('no next step')
  }

  onNetStatus(status: NetStatus): void {
    // The server's side of a walkthrough ends with its connection.
    if (status !== 'online') this.#end('offline')
  }

  onDisplaysChanged(): void {
    this.#walk?.step.displaysChanged()
  }

  /** That display's overlay has begun anew, and shows nothing. */
  onOverlayBlank(displayId: string): void {
    this.#slot.lost(displayId)
    this.#walk?.step.draw()
  }

  /** Something else is about to be drawn in the step's place. */
  yieldScreen(): void {
    this.#slot.giveUp()
    this.#walk?.step.yieldScreen()
  }

  /** What was drawn there has gone. */
  takeScreenBack(): void {
    this.#walk?.step.takeScreenBack()
  }

  stop(): void {
    this.#end('dispose')
  }

  #onStep(message: Extract<ServerMessage, { type: 'step' }>): void {
    const { ports } = this
    const { turnId } = message
    const log = (line: string) => ports.log(`[guide] turn ${turnId}: ${line}`)
    if (!isShownStep(message)) return log("step not shown: not the brain's")
    if (turnId < this.#firstTurn) return log('step dropped: its run was ended')
    this.#newestTurn = Math.max(this.#newestTurn, turnId)

    const lang = ports.uiLang()
    const current = this.#walk?.step
    const former = current?.shown.id === message.stepId ? current : undefined
    const cursorLabel = former?.shown.message.cursorLabel ?? parkedLabel(lang, ports.random())
    const step = placeStep(message, { displays: ports.displays(), lang, cursorLabel, log })
    if (typeof step === 'string') {
      log(`step not shown: ${step}`)
      return this.#end(step)
    }
    if (former) return log(`step ${step.number} ${former.update(step) ? 'updated' : 'update dropped: acted'}`)
    this.#begin(step)
    log(`step ${step.number} shown`)
  }

  #begin(step: WalkStep): void {
    const former = this.#walk
    former?.step.end()
    former?.callOffIdle()
    const tally = former?.tally ?? new MarkTally()
    const since = former?.step.sincePicture.forNextStep() ?? this.#sinceAsk
    const run = new StepRun(step, this.#interruption, since, {
      ports: this.ports,
      slot: this.#slot,
      tally,
      isOver: (turnId) => turnId <= this.#endedTurn,
      checking: (turnId, cause) => this.#onChecking(turnId, cause),
      needsInput: () => this.#checkInput(),
    })
    const turns = new Set(former?.turns).add(step.turnId)
    this.#walk = { step: run, turns, tally, isInputAsked: former?.isInputAsked ?? false, callOffIdle: () => {} }
    this.#restartIdle()
    run.draw()
  }

  #onResult(message: Extract<ServerMessage, { type: 'step.result' }>): void {
    const step = this.#walk?.step
    if (step?.shown.id !== message.stepId || !step.judge(message)) return
    this.ports.log(`[guide] turn ${message.turnId}: step ${step.shown.number} ${message.verdict}`)
  }

  #onChecking(turnId: TurnId, cause: Cause): void {
    this.#newestTurn = Math.max(this.#newestTurn, turnId)
    this.#walk?.turns.add(turnId)
    // Who does other things in the same window all day is not looked at all day.
    if (cause !== 'guess') this.#restartIdle()
  }

  /** Asks once in a walkthrough for what the app needs to see the person's clicks. */
  #checkInput(): void {
    const walk = this.#walk
    if (!walk || walk.isInputAsked) return
    const sight = this.ports.inputSight()
    if (sight === 'seen') return
    walk.isInputAsked = true
    this.ports.log(`[guide] step ${walk.step.shown.number}: clicks cannot be seen: ${sight}`)
    if (sight === 'noAccess') this.ports.askInputAccess()
  }

  #restartIdle(): void {
    const walk = this.#walk
    if (!walk) return
    walk.callOffIdle()
    walk.callOffIdle = after(WALK_IDLE_MS, () => this.#end('idle'))
  }

  #dropStepsBefore(turnId: TurnId): void {
    this.#newestTurn = Math.max(this.#newestTurn, turnId)
    this.#firstTurn = Math.max(this.#firstTurn, turnId)
  }

  #interrupt(): void {
    this.#walk?.step.interrupt(this.#interruption)
  }

  get #interruption(): Interruption {
    const hold = this.#hold
    // Once it has gone out, a question is behind the person, and its answer may bring steps.
    const isBehind = !hold || (hold.turnId !== null && hold.turnId <= this.#askedTurn)
    if (!isBehind && hold.phase === 'asking') return 'asking'
    if (!isBehind && hold.held) return 'talking'
    return this.waitsForComposer ? 'typing' : 'none'
  }

  #end(reason: string): void {
    const walk = this.#walk
    if (!walk) return
    this.#walk = null
    walk.callOffIdle()
    walk.step.end()
    const marks = walk.tally.line('walk')
    if (marks) this.ports.marksLog?.(marks)
    this.#slot.clear()
    this.ports.log(`[guide] walkthrough ended: ${reason}`)
  }
}
