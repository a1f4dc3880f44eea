import type { AgentAction, ClientMessage, DisplayInfo, ImageRef, ServerMessage } from '@tovrane/protocol'
import type { PermissionPrompt, RowAnswer, TaskCard } from '../../../shared/agent-question'
import type { AgentTaskEntry } from '../../../shared/agent-tasks'
import type { Capture } from '../../capture'
import { agentClock } from '../clock'
import type { Guard, Judgement } from '../gate/guard'
import { Pass } from '../gate/pass'
import type { ActionReport } from '../hands/hands'
import { AgentController } from './agent-controller'
import type { AgentPorts } from './ports'

export const TASK = '00000000-0000-4000-8000-000000000001'
export const TURN = 7
const DISPLAY: DisplayInfo = { id: 'main', bounds: { x: 0, y: 0, width: 1600, height: 1000 }, scaleFactor: 1, isPrimary: true }
const BASE: ImageRef = { id: 't7-full', displayId: 'main', width: 1600, height: 1000 }
const CLICK: AgentAction = { kind: 'click', button: 'left', count: 1, at: { x: 100, y: 100 }, modifiers: [] }

/** A computer with an app in front, a notch and hands, around a controller. What happens there is written down in `told`. */
export class AgentDesk {
  readonly sent: ClientMessage[] = []
  readonly images: string[] = []
  readonly log: string[] = []
  /** What the person sees and hears. */
  readonly seen: string[] = []
  tasks: readonly AgentTaskEntry[] = []
  card: TaskCard | null = null
  row: { readonly prompt: PermissionPrompt; answer(answer: RowAnswer): void } | null = null
  /** Pressing it reaches the task alone. */
  escape: (() => void) | null = null

  front = 'Notes'
  hearsPerson = true
  isLocked = false
  personBusy = false
  showsRow = true
  refuses: 'app_changed' | 'blocked' | null = null
  handsMs = 100
  report: ActionReport = { outcome: 'ok', path: 'mouse' }
  /** The actions that the hands have begun. */
  readonly done: AgentAction[] = []
  /** Every question that the guard was told of, and each answer. */
  readonly consent: string[] = []
  displays = [DISPLAY]
  readonly ports: AgentPorts
  readonly controller: AgentController

  constructor(changes: Partial<AgentPorts> = {}) {
    const resolved = Promise.resolve()
    this.ports = {
      send: (message) => !!this.sent.push(message),
      sendImage: ({ id }) => !!this.images.push(id),
      newGuard: () => this.#guard(),
      hands: {
        assertInputPermitted() {},
        ready: async () => true,
        pointer: async () => ({ x: 0, y: 0 }),
        run: (pass, signal) => this.#run(pass, signal),
      },
      warm() {},
      selection: async () => ({ count: 3, names: ['Anna.txt', 'Bob.txt'] }),
      frontApp: async () => this.#front(),
      openWindows: async () => ({ windows: [], front: null }),
      capture: async (display) => ({ display }) as Capture,
      encode: async (_capture, id) => ({ header: { ...BASE, id, kind: 'full' }, jpeg: new Uint8Array() }),
      workArea: () => DISPLAY.bounds,
      isOwnApp: (name) => name === 'Tovrane',
      hearsPerson: async () => this.hearsPerson,
      personBusy: () => this.personBusy,
      pictureBegins() {},
      pictureSent() {},
      isLocked: () => this.isLocked,
      overlay: {
        displays: () => this.displays,
        agent() {},
        companionState: (state) => void this.seen.push(state),
        settleCompanion() {},
        showActing: async (_display, { kind, seed }) => void this.seen.push(`${kind} ${seed}`),
        unmarkActing: () => resolved,
        releaseActing: () => void this.seen.push('release'),
      },
      windows: {
        showCard: (card) => void (this.card = card),
        hideCard: (afterMs = 0) => {
          if (afterMs === 0) this.card = null
          else void agentClock.pause(afterMs).then(() => (this.card = null))
        },
        showRow: (prompt, answer) => {
          if (!this.showsRow) return answer('no')
          this.row = { prompt, answer: (given) => ((this.row = null), answer(given)) }
        },
        hideRow: () => void (this.row = null),
        showAccessCard() {},
        holdEscape: (pressed) => {
          this.escape = pressed
          return () => void (this.escape = null)
        },
      },
      showTasks: (tasks) => void (this.tasks = [...tasks]),
      stepAside() {},
      makeWay() {},
      sound: (name) => void this.seen.push(name),
      askInputAccess: () => void this.seen.push('asks for access'),
      system: 'darwin',
      clock: agentClock,
      uiLang: () => 'en',
      log: (line) => void this.log.push(line),
      ...changes,
    }
    this.controller = new AgentController(this.ports)
  }

  hear(message: ServerMessage): void {
    this.controller.onServerMessage(message)
  }

  /** A question of the person's and the plan that answers it. */
  plan(changes: Partial<Extract<ServerMessage, { type: 'agent.plan' }>> = {}): this {
    this.controller.onAskSent(changes.turnId ?? TURN)
    this.hear({ type: 'agent.plan', taskId: TASK, turnId: TURN, title: 'Tidy up', purpose: '', steps: [], appName: 'Notes', ...changes })
    return this
  }

  act(actionId: string, action: AgentAction = CLICK, { capture = false, taskId = TASK } = {}): void {
    this.hear({ type: 'agent.action', taskId, actionId, action, base: BASE, capture })
  }

  ask(requestId: string, changes: Partial<Extract<ServerMessage, { type: 'agent.permission.request' }>> = {}): void {
    this.hear({
      type: 'agent.permission.request', taskId: TASK, requestId, kind: 'risky', appName: 'Notes', purpose: '', risk: 'delete', what: 'a note',
      ...changes,
    })
  }

  /** What the server got, each in a few words. */
  get answers(): string[] {
    return this.sent.map((message) => {
      if (message.type === 'agent.action.result') return `${message.actionId} ${message.failure ?? 'ok'}`
      if (message.type === 'agent.permission') return `${message.requestId} ${message.answer}`
      return message.type === 'agent.stop' ? `stop ${message.reason}` : message.type
    })
  }

  #front() {
    return { name: this.front, id: '', window: '1' }
  }

  #guard(): Guard {
    return {
      judge: async ({ action, base, display, judgedApp }): Promise<Judgement> => {
        const front = this.#front()
        const changed = judgedApp !== '' && front.name !== judgedApp ? 'app_changed' : null
        const refused = changed ?? this.refuses
        if (refused) return { pass: null, refused, front, frame: null }
        const watch = { isUntouched: () => true, inFront: async () => true, mayType: async () => true, sameWindow: async () => true, ended() {} }
        return { pass: new Pass({ action, base, display, pointer: null, press: null, pressOnly: false, named: null }, watch), front, frame: null }
      },
      asking: async (command) => void this.consent.push(`asks ${command ?? 'else'}`),
      answered: (answer) => void this.consent.push(answer),
      personActed: () => void this.consent.push('touched'),
    }
  }

  async #run(pass: Pass, signal: AbortSignal): Promise<ActionReport> {
    this.done.push(pass.judged.action)
    await agentClock.pause(this.handsMs, signal)
    return signal.aborted ? { outcome: 'stopped', path: 'mouse' } : this.report
  }
}
