import { imageId, type AgentOutcome, type ServerMessage, type StopReason, type TaskId, type TurnId } from '@tovrane/protocol'
import type { AgentTaskEntry } from '../../../shared/agent-tasks'
import type { NetStatus } from '../../../shared/net-status'
import type { AgentEscape, UserInputKind } from '../../input'
import { AgentTask } from './agent-task'
import type { AgentPorts, Plan } from './ports'

const SILENCE_MS = 180_000
/** How long a stopped task waits for the server to say how it ended. */
const STOP_ANSWER_MS = 3000
const OUTCOME_SHOWS_MS = 6000

/** The last task, which stays until the next one. It runs, or was stopped, or the server has said how it ended. */
interface Current {
  readonly task: AgentTask
  readonly entry: AgentTaskEntry
  isStopped: boolean
  isFinished: boolean
}

/** Takes the server's tasks, one at a time, and sees each of them to its end. */
export class AgentController {
  #entries: AgentTaskEntry[] = []
  #current: Current | null = null
  /** A task that the person's next question has ended, of which the server does not know yet. */
  #overtaken: TaskId | null = null
  #silence = new AbortController()
  /** The person's last question, as long as they want its answer: no plan for any other begins a task. */
  #asked: TurnId | null = null
  /** Until when. It runs out some time after the last word of its answer, or of its last task. */
  #askedUntil = Infinity
  /** How many screenshots were sent for a turn, which may have several tasks. */
  readonly #pictures = new Map<TurnId, number>()

  constructor(private readonly ports: AgentPorts) {}

  /** The agent waits for the person's answer. */
  get isAsking(): boolean {
    return this.#live?.question.isOpen ?? false
  }

  get isWorking(): boolean {
    return this.#live !== null
  }

  get phase(): 'idle' | 'ended' | AgentTask['phase'] {
    return this.#live?.phase ?? (this.#current ? 'ended' : 'idle')
  }

  /** Settles once the action under way has let go of all it holds; null when there is none. */
  get running(): Promise<void> | null {
    return this.#current?.task.running ?? null
  }

  readonly escape: AgentEscape = {
    working: () => this.#live !== null && !this.#live.hasEscape,
    takes: () => this.#live?.takesEscape() ?? false,
  }

  onServerMessage(message: ServerMessage): void {
    if (!('taskId' in message)) return
    const { taskId } = message
    if (taskId === this.#overtaken) {
      this.#overtaken = null
      if (message.type !== 'agent.done') this.#tellStop(taskId, 'button')
      return
    }
    const current = this.#current?.task.plan.taskId === taskId ? this.#current : null
    if (message.type === 'agent.plan') {
      if (!current) this.#begin(message)
      else if (current.task.isLive) this.#listen()
      return
    }
    if (message.type === 'agent.done') {
      if (current) this.#finish(message.outcome, { sound: true })
      return
    }
    if (!current?.task.isLive) return
    switch (message.type) {
      case 'agent.status':
        return this.#listen()
      case 'agent.action':
        return current.task.act(message)
      case 'agent.permission.cancel':
        return current.task.question.cancel(message.requestId)
      case 'agent.permission.request':
        if (current.task.ask(message)) return
        this.ports.log(`[agent] task ${taskId} refused: it asks ${message.kind}`)
        this.ports.send({ type: 'agent.permission', taskId, requestId: message.requestId, answer: 'no' })
        this.#finish('denied')
    }
  }

  /** The answer to a question apart. */
  onUserInput(kind: UserInputKind): void {
    if (kind !== 'move') this.#live?.personActed(kind)
  }

  /** For a while nobody heard what the person did. */
  onDeaf(): void {
    this.#live?.personActed('button')
  }

  /** An Esc, however it was heard; the same press may come more than once. */
  onEscape(): void {
    if (!this.escape.takes()) this.stop('esc')
  }

  onTalkChord(): void {
    if (!this.isAsking) this.stop('hotkey')
  }

  onAskSent(turnId: TurnId): void {
    this.#asked = turnId
    this.#askedUntil = Infinity
    const current = this.#current
    if (!current || current.isFinished) return
    const { taskId } = current.task.plan
    this.ports.log(`[agent] task ${taskId} ended by the next question`)
    this.#overtaken = current.isStopped ? null : taskId
    this.#finish('stopped')
  }

  /** The answer was heard, or there will be none. */
  onTurnEnd(turnId: TurnId): void {
    if (turnId === this.#asked) this.#askedUntil = this.ports.clock.now() + SILENCE_MS
  }

  /** The computer is locked or sleeps: nobody watches any more, and nobody could say stop. */
  onPersonAway(): void {
    this.#asked = null
    this.stop('button')
  }

  /** The person wants no answer to that question any more; a plan may still be on the way. */
  dropTurn(turnId?: TurnId): void {
    if (turnId === this.#asked) this.#asked = null
  }

  onNetStatus(status: NetStatus): void {
    if (status === 'online' || !this.#current || this.#current.isFinished) return
    this.ports.log(`[agent] task ${this.#current.task.plan.taskId} lost its connection`)
    this.#finish(this.#current.isStopped ? 'stopped' : 'failed')
  }

  /** The person ends the task. What shows how it ended waits for the server's word. */
  stop(reason: StopReason): void {
    const current = this.#current
    if (!current?.task.isLive) return
    const { taskId, turnId } = current.task.plan
    const { clock, log } = this.ports
    this.dropTurn(turnId)
    const stoppedAt = clock.now()
    current.isStopped = true
    const still = current.task.end('stopped')
    this.#tellStop(taskId, reason)
    log(`[agent] task ${taskId} stopped (${reason})`)
    void still.then(() => log(`[agent] stop latency ${Math.round(clock.now() - stoppedAt)} ms`))
    this.#listen(STOP_ANSWER_MS)
  }

  /** The person is gone: so is all that is known of their tasks. */
  clearTasks(): void {
    if (this.#current) {
      this.stop('button')
      this.ports.windows.hideCard()
    }
    this.#silence.abort()
    this.#asked = null
    this.#overtaken = null
    this.#current = null
    this.#entries = []
    this.ports.showTasks([])
  }

  /** The app quits. Settles once the action under way has let go of all it holds. */
  async dispose(): Promise<void> {
    this.#silence.abort()
    const { running } = this
    void this.#current?.task.end('the app is quitting')
    await running
  }

  get #live(): AgentTask | null {
    return this.#current?.task.isLive ? this.#current.task : null
  }

  #begin(plan: Plan): void {
    const { taskId, turnId, title } = plan
    const { log, windows } = this.ports
    const isLate = !this.isWorking && this.ports.clock.now() > this.#askedUntil
    // A question can be on its way while the computer is being locked.
    if (turnId !== this.#asked || isLate || this.ports.isLocked()) {
      log(`[agent] task ${taskId} refused: nobody waits for it`)
      return this.#tellStop(taskId, 'button')
    }
    if (this.#current && !this.#current.isFinished) {
      log(`[agent] task ${this.#current.task.plan.taskId} superseded`)
      this.#finish('stopped')
    }
    log(`[agent] task ${taskId} plan`)
    this.#overtaken = null
    this.ports.stepAside()
    const task = new AgentTask(plan, this.ports, {
      handsFree: this.#current?.task.end('superseded'),
      heard: () => this.#listen(),
      escapePressed: () => this.onEscape(),
      nextImageId: () => this.#nextImageId(turnId),
    })
    const entry: AgentTaskEntry = { taskId, turnId, title, outcome: null, startedAt: Date.now() }
    this.#current = { task, entry, isStopped: false, isFinished: false }
    this.#listen()
    windows.showCard({ taskId, title, outcome: null })
    this.#entries.push(entry)
    this.ports.showTasks(this.#entries)
  }

  #finish(outcome: AgentOutcome, { sound = false } = {}): void {
    const current = this.#current
    if (!current || current.isFinished) return
    const { taskId, title } = current.task.plan
    const { log, windows } = this.ports
    current.isFinished = true
    if (this.#askedUntil < Infinity) this.#askedUntil = this.ports.clock.now() + SILENCE_MS
    this.#silence.abort()
    void current.task.end('the task ended')
    log(`[agent] task ${taskId} ended ${outcome}`)
    windows.showCard({ taskId, title, outcome })
    windows.hideCard(OUTCOME_SHOWS_MS)
    if (sound) this.ports.sound('agentDone')
    this.#entries = this.#entries.map((entry) => (entry.taskId === taskId ? { ...entry, outcome } : entry))
    this.ports.showTasks(this.#entries)
  }

  /** Waits for the next word about the task, which a server that is well says in time. */
  #listen(ms = SILENCE_MS): void {
    this.#silence.abort()
    this.#silence = new AbortController()
    const { signal } = this.#silence
    void this.ports.clock.pause(ms, signal).then(() => signal.aborted || this.#heardNothing())
  }

  #heardNothing(): void {
    const current = this.#current
    if (!current || current.isFinished) return
    // It is the server that waits, for an action that waits for the person's hands.
    if (current.task.running && !current.isStopped) return this.#listen()
    const { taskId } = current.task.plan
    this.ports.log(`[agent] task ${taskId} no word from the server`)
    if (current.isStopped) {
      this.#finish('stopped')
      // The person has ended it themselves: there is nothing to tell.
      this.ports.windows.hideCard()
      return
    }
    this.#tellStop(taskId, 'button')
    this.#finish('failed')
  }

  #nextImageId(turnId: TurnId): string {
    const count = (this.#pictures.get(turnId) ?? 0) + 1
    this.#pictures.set(turnId, count)
    return imageId(turnId, `a${count}`)
  }

  #tellStop(taskId: TaskId, reason: StopReason): void {
    this.ports.send({ type: 'agent.stop', taskId, reason })
  }
}
