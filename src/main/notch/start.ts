import { app, screen } from 'electron'
import type { TurnId } from '@tovrane/protocol'
import type { PermissionPrompt, RowAnswer, TaskCard } from '../../shared/agent-question'
import { homeFrame, type AppRoute } from '../../shared/app-route'
import type { Point } from '../../shared/geometry'
import { unheardText } from '../../shared/net-status'
import type { NotchAction } from '../../shared/notch-messages'
import { notchShape, type NotchShape } from '../../shared/notch-shapes'
import type { BaseState } from '../../shared/overlay-messages'
import { createEmitter, stopAll } from '../events'
import { emitHotkeyAction } from '../input'
import type { ProtocolClient } from '../net'
import type { OverlayBridge } from '../overlay'
import { onWake } from '../power'
import { isE2eRun, registerTestHook } from '../run'
import { getSettings, onSettingsChanged, updateSettings } from '../settings'
import { MicButton, type AudioBridge, type VoiceHandle } from '../voice'
import { AccessCard } from './access-card'
import { AgentPresses } from './agent-presses'
import { ConnectionNotice } from './connection-notice'
import { notchHitRects } from './geometry'
import { keepFocusWithPerson } from './keep-focus'
import { ListenGate } from './listen-gate'
import { NotchController } from './notch-controller'
import { createNotchWindow, type HiddenReason, type NotchPlacement } from './notch-window'
import { watchFullScreen } from './watch-full-screen'

interface NotchDeps {
  overlay: OverlayBridge
  audio: AudioBridge
  voice: VoiceHandle
  home: {
    open(route: string | undefined, options: { focus: boolean }): void
    shown(): AppRoute | null
    onShown(listener: () => void): () => void
  }
  /** Null on a platform without a connection, which then counts as offline. */
  client: Pick<ProtocolClient, 'status' | 'on'> | null
}

export interface NotchHandle {
  /** The start has decided what else is on the screen: from now on the notch shows. */
  ready(): void

  showTask(card: TaskCard): void
  /** Takes the task away, at once or in so many milliseconds. */
  hideTask(afterMs?: number): void
  /** The person has pressed Stop on the task that runs. */
  onStop(listener: () => void): () => void
  /**
   * Asks before a risky action. False for a question that cannot be shown, which is answered "no" at once; so is one that
   * is still open when another comes.
   */
  ask(prompt: PermissionPrompt, onAnswer: (answer: RowAnswer) => void): boolean
  /** Answers the open question "no". */
  sayNo(): void
  /** Takes the open question away without an answer. */
  clearAsk(): void
  /** Shows the person how to let the app press and type; on macOS, where that needs their permission. */
  showAccessCard(): void

  /** Whether a press there is one on the notch, also right after it has answered a question. */
  contains(point: Point): boolean
  /** Whether a press made now is one on the notch. */
  takesMouse(): boolean
  /** Where its window is and where it belongs, for a check. */
  placement(): NotchPlacement | null
  /**
   * To be called before the agent presses at these points: should the notch cover one of them, the press reaches what lies
   * beneath, and never a button of the notch. Returns what ends it.
   */
  letThrough(points: readonly Point[]): () => void
  /** What it shows, null while it is hidden. */
  now(): NotchShape | null
  stop(): void
}

/** Starts the strip at the top of the screen, which shows what the assistant does and opens to a few buttons. */
export function startNotch({ overlay, audio, voice, home, client }: NotchDeps): NotchHandle {
  const onMac = process.platform === 'darwin' && !isE2eRun(process.env, app.isPackaged)
  let ready = false

  const controller = new NotchController({
    send(view) {
      window.send(view)
      applyHiding()
      presses.apply()
    },
    hitRects: (view) => notchHitRects(view, window.place()),
  })
  const window = createNotchWindow({
    onReady: () => controller.pageReady(),
    onPointer: (hovered) => controller.set({ hovered }),
    onAction,
    onQuestionShown: (report) => controller.questionDrawn(report),
    onShown: (shown) => controller.setShown(shown),
    onMoved() {
      controller.question.lost()
      applyHiding()
    },
    stays: () => controller.stays(),
    covers: (point) => controller.covers(point),
    onPointerSample: overlay.onPointerSample,
  })
  const fullScreen = onMac ? watchFullScreen(applyHiding) : null
  const focus = onMac ? keepFocusWithPerson('notch', () => controller.contains(screen.getCursorScreenPoint())) : null

  const access = new AccessCard((card) => controller.set({ access: card }))
  const stopPressed = createEmitter<[]>({ onThrow: (name) => console.error(`[notch] stop listener failed: ${name}`) })
  const presses = new AgentPresses({ covers: (point) => controller.covers(point), letThrough: window.letThrough })

  function applyHiding() {
    if (ready) window.setHidden(hiddenReason())
  }

  function hiddenReason(): HiddenReason | null {
    const shown = home.shown()
    if (shown && homeFrame(shown) === 'card') return 'firstSteps'
    const { state } = controller.view()
    const atRest = state === 'rest' || state === 'hover'
    return atRest && fullScreen?.displayId() === window.displayId() ? 'fullScreen' : null
  }

  function showConnection() {
    const words = unheardText(getSettings().voice.uiLang, client?.status ?? 'offline')
    controller.set({ connection: unconnected.shown ? words : '' })
  }

  function openHome(route?: string) {
    home.open(route, { focus: true })
  }

  function onAction(action: NotchAction) {
    switch (action.type) {
      case 'open':
        return openHome()
      case 'settings':
        return openHome(`settings/${action.section}`)
      case 'quiet':
        updateSettings({ quiet: { manual: action.on } })
        break
      case 'mic':
        microphone.press()
        break
      case 'stop':
        if (controller.runs(action.taskId)) stopPressed.emit()
        break
      case 'answer':
        controller.question.pressed(action.requestId, action.answer)
        break
      case 'grantAccess':
        return access.openSettings()
      case 'dismiss':
        access.close()
    }
    focus?.clicked()
  }

  const gate = new ListenGate()
  const showCompanion = (companion: BaseState | null) => {
    if (companion) controller.set({ companion })
  }
  const connected = () => client?.status === 'online'
  const unconnected = new ConnectionNotice({ connected, changed: showConnection })
  const microphone = new MicButton('notch', { connected, emit: emitHotkeyAction })
  const showQuiet = () => controller.set({ quiet: getSettings().quiet.manual })
  let speaking: TurnId | null = null
  const endSpeech = (turnId: TurnId) => {
    if (turnId === speaking) controller.set({ speaking: false })
  }

  const stops = [
    overlay.onCompanionState((state) => showCompanion(gate.companion(state))),
    audio.onPlayStarted((turnId) => {
      speaking = turnId
      controller.set({ speaking: true })
    }),
    audio.onPlayEnded(endSpeech),
    voice.onTurnEnd(endSpeech),
    voice.onNotice((notice, help) => controller.set({ notice, help })),
    voice.questions.onChange(() => controller.set({ typedWaiting: voice.questions.typedWaits })),
    client?.on('status', showConnection),
    voice.onHold((hold) => {
      unconnected.follow(hold)
      microphone.follow(hold)
      if (microphone.on) showCompanion(gate.heard())
    }),
    voice.onMicLive(() => showCompanion(gate.heard())),
    onSettingsChanged(showQuiet),
    home.onShown(applyHiding),
    // Nobody could read a question while the computer slept: the time for it begins anew.
    onWake(() => controller.question.lost()),
  ]
  showQuiet()

  registerTestHook('notchState', () => ({ view: controller.view(), micOn: microphone.on, ...window.state() }))

  return {
    ready() {
      ready = true
      applyHiding()
    },
    showTask(card) {
      access.taskShown(card.taskId)
      controller.showTask(card)
    },
    hideTask: (afterMs) => controller.hideTask(afterMs),
    onStop: stopPressed.on,
    ask(prompt, onAnswer) {
      access.comeForward()
      return controller.question.ask(prompt, onAnswer)
    },
    sayNo: () => controller.question.answer('no'),
    clearAsk: () => controller.question.clear(),
    showAccessCard: () => access.open(controller.taskId()),
    contains: (point) => controller.contains(point),
    takesMouse: () => window.state().takesMouse,
    placement: window.placement,
    letThrough: (points) => presses.begin(points),
    now: () => (hiddenReason() === null ? notchShape(controller.view()) : null),
    stop() {
      access.stop()
      controller.question.clear()
      fullScreen?.stop()
      stopAll(stops.splice(0))
      unconnected.stop()
      focus?.stop()
      window.stop()
    },
  }
}
