import type { TurnId } from '@tovrane/protocol'
import type { StepMessage } from '../../shared/overlay-messages'
import { isOwnInput, readOpenWindows } from '../capture'
import { stopAll } from '../events'
import { inputHookAllowed, inputHookRunning, onHotkeyAction, onUserInput } from '../input'
import type { ProtocolClient } from '../net'
import type { OverlayBridge } from '../overlay'
import { registerTestHook } from '../run'
import { getSettings } from '../settings'
import type { VoiceHandle } from '../voice'
import { screenPorts } from './screen-ports'
import { TourMarks } from './tour/tour-marks'
import { GuideController } from './walk/guide-controller'
import type { InputSight } from './walk/ports'

interface GuideDeps {
  /** Null on a platform without a connection. */
  client: ProtocolClient | null
  voice: VoiceHandle
  overlay: OverlayBridge
  /** A new mark is about to be drawn, and wants the screen to itself. */
  aboutToMark(): void
  /** A test run never looks at the screen. */
  seesScreen: boolean
  /** Shows the person how to let the app see their clicks. */
  askInputAccess(): void
  /** A developer's log of how marks were drawn. */
  marksLog?(line: string): void
}

export interface GuideHandle {
  /** Whether a walkthrough is under way. */
  walkLive(): boolean
  /** The person may type now: the walkthrough waits. */
  composerOpened(): void
  /** `sentTurnId` is the question that it closed with, if any. */
  composerClosed(sentTurnId: TurnId | null): void
  stop(): void
}

/** Starts what leads a person through a task and points at things. It has to hear the hotkeys and the turns after voice. */
export function startGuide({ client, voice, overlay, aboutToMark, seesScreen, askInputAccess, marksLog }: GuideDeps): GuideHandle {
  const log = (line: string) => console.info(line)
  const uiLang = () => getSettings().voice.uiLang
  const { displays } = overlay
  let lastSeed = ''
  /** A mark that comes back, such as with its window, is not a new one. */
  function show(displayId: string, message: StepMessage) {
    if (message.seed !== lastSeed) aboutToMark()
    lastSeed = message.seed
    overlay.showStep(displayId, message)
  }

  // A step and a tour share one place on the screen: who draws there next takes it from the other.
  const controller = new GuideController({
    ...screenPorts(seesScreen),
    send: (message) => client?.send(message) ?? false,
    sendImage: (header, jpeg) => client?.sendImage(header, jpeg) ?? false,
    beginAnswerTurn: voice.beginAnswerTurn,
    endAnswerTurn: voice.endAnswerTurn,
    openWindows: readOpenWindows,
    displays,
    overlay: {
      ...overlay,
      showStep(displayId, message) {
        tour.yieldScreen()
        show(displayId, message)
      },
    },
    inputSight,
    askInputAccess,
    playStepDone: () => voice.sound('stepDone'),
    random: Math.random,
    uiLang,
    log,
    marksLog,
  })
  const tour = new TourMarks({
    openWindows: readOpenWindows,
    displays,
    overlay: {
      ...overlay,
      showStep(displayId, message) {
        controller.yieldScreen()
        show(displayId, message)
      },
    },
    uiLang,
    ended: () => controller.takeScreenBack(),
    log,
    marksLog,
  })

  const stops = [
    client?.on('message', (message) => controller.onServerMessage(message)),
    client?.on('status', (status) => controller.onNetStatus(status)),
    onHotkeyAction((action) => {
      if (action !== 'cancel') return
      controller.onEscape()
      tour.onEscape()
    }),
    onUserInput((kind, edge, at, size) => {
      // An Esc that ends nothing here closed one of the app's windows, which may have been without the keyboard.
      if (['move', 'modifier', 'blank'].includes(kind) || !(controller.walkLive || tour.isLive)) return
      // The key that closed one of the app's windows comes up in the person's own.
      if (kind !== 'button' && edge === 'up') return
      const input = { kind: kind === 'page' ? 'wheel' : kind, edge, at, size, own: isOwnInput(kind, at) } as const
      controller.onUserInput(input)
      tour.onUserInput(input)
    }),
    voice.questions.on('asking', ({ turnId }) => {
      controller.onAskSent(turnId)
      tour.onAskSent(turnId)
    }),
    voice.onHold((hold) => {
      controller.onHold(hold)
      tour.onHold(hold)
    }),
    voice.onTurnEnd((turnId) => {
      controller.onTurnEnd(turnId)
      tour.onTurnEnd(turnId)
    }),
    voice.onSentencePlaying((turnId, index, mark) => {
      controller.onSentencePlaying(turnId, index)
      tour.onSentencePlaying(turnId, index, mark)
    }),
    voice.onSentenceWords((...spoken) => {
      controller.onSentenceWords(...spoken)
      tour.onSentenceWords(...spoken)
    }),
    voice.onAnswerPlayed((turnId) => {
      controller.onAnswerPlayed(turnId)
      tour.onAnswerPlayed(turnId)
    }),
    overlay.onMarkDrawn((seed) => tour.onMarkDrawn(seed)),
    overlay.onOverlayBlank((displayId) => {
      controller.onOverlayBlank(displayId)
      tour.onOverlayBlank(displayId)
    }),
    overlay.onDisplaysChanged(() => controller.onDisplaysChanged()),
  ]
  registerTestHook('guideState', () => ({ waitsForComposer: controller.waitsForComposer }))

  return {
    walkLive: () => controller.walkLive,
    composerOpened: () => controller.composerOpened(),
    composerClosed: (turnId) => controller.composerClosed(turnId),
    stop() {
      stopAll(stops.splice(0))
      tour.stop()
      controller.stop()
    },
  }
}

function inputSight(): InputSight {
  // macOS goes on running a hook that it gives no events any more.
  if (!inputHookAllowed()) return 'noAccess'
  return inputHookRunning() ? 'seen' : 'noInput'
}
