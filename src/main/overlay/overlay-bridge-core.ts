import type { DisplayInfo } from '@tovrane/protocol'
import type { BoardLaidMessage } from '../../shared/board-overlay'
import type { Point } from '../../shared/geometry'
import type { CoreMessage } from '../../shared/messages'
import {
  overlayMessages,
  type ActAckMessage,
  type BoardAloneMessage,
  type BaseState,
  type ClearMessage,
  type CompanionBusyMessage,
  type MarkDrawnMessage,
  type StepMessage,
} from '../../shared/overlay-messages'
import { createEmitter, errorName } from '../events'
import type { HotkeyAction } from '../input'
import { traceError } from '../run'
import { Acknowledgement } from './acknowledgement'
import type { OverlayBridge } from './bridge'
import { CompanionDirector } from './companion-director'
import { OverlayReadiness } from './overlay-readiness'
import { PointerTracker } from './pointer-tracker'

export interface OverlayPorts {
  /** The displays that have an overlay now. */
  overlayIds(): readonly string[]
  /** Gives one overlay's page a message; nothing happens when there is no such overlay. */
  send<T extends {}>(displayId: string, message: CoreMessage<T>, payload: T): void
  displays(): readonly DisplayInfo[]
  cursor(): Point
  /** Something that the person is to see shows on an overlay, or no longer does. */
  keepOnTop(what: string, stands: boolean): void
  log(line: string): void
}

/** What the overlay bridge decides, without the windows it decides about. */
export function createOverlayBridgeCore(ports: OverlayPorts) {
  const { send, keepOnTop, log } = ports
  const events = <Args extends unknown[]>(who: string) =>
    createEmitter<Args>({ onThrow: (name) => log(`[overlay] ${who} listener failed: ${name}`) })
  const pointerSample = events<[Point]>('pointer')
  const companionState = events<[BaseState]>('companion')
  const boardLaid = events<[BoardLaidMessage]>('board')
  const markDrawn = events<[string]>('mark')
  const overlayBlank = events<[string]>('overlay')
  const overlayLost = events<[string]>('overlay')
  const displaysChange = events<[]>('display')

  let displays = ports.displays()
  const tracker = new PointerTracker()
  const readiness = new OverlayReadiness(ports.overlayIds)
  const landed = new Acknowledgement()
  const unmarked = new Acknowledgement()
  const alone = new Acknowledgement()
  let agentActive = false
  let quiet = false
  /** The display that was shown the last step, wherever the companion is. */
  let stepId: string | null = null
  /** Where the agent's step shows. */
  let actingId: string | null = null
  let unmarks = 0

  const director = new CompanionDirector({
    show(message) {
      broadcast(overlayMessages.companionState, message)
      companionState.emit(message.state)
    },
    clear: () => clearWith({}),
  })

  function broadcast<T extends {}>(message: CoreMessage<T>, payload: T) {
    for (const id of ports.overlayIds()) send(id, message, payload)
  }

  function route(at = ports.cursor()) {
    const { hide, show, pointer } = tracker.update(at, displays)
    for (const id of hide) send(id, overlayMessages.hide, true)
    if (show !== null) send(show, overlayMessages.show, true)
    if (pointer) send(pointer.displayId, overlayMessages.pointer, pointer)
  }

  /** There is one step at a time: the display that shows the one before has to take it away. */
  function moveStep(displayId: string, clear: ClearMessage) {
    if (stepId !== null && stepId !== displayId) send(stepId, overlayMessages.clear, clear)
    stepId = displayId
  }

  function sendStep(displayId: string, step: StepMessage) {
    keepOnTop('step', true)
    send(displayId, overlayMessages.step, step)
  }

  function sendClear(clear: ClearMessage) {
    keepOnTop('step', false)
    broadcast(overlayMessages.clear, clear)
  }

  function clearWith(clear: ClearMessage) {
    stepId = null
    endActing()
    sendClear(clear)
  }

  function endActing() {
    actingId = null
    landed.giveUp()
  }

  /** The display's page is gone, and with it what it was doing. */
  function forget(displayId: string) {
    readiness.forget(displayId)
    if (actingId === displayId) endActing()
    unmarked.giveUp(displayId)
    alone.giveUp(displayId)
    tracker.setBusy(displayId, false)
  }

  const bridge: Omit<OverlayBridge, 'stop'> = {
    transcript: (text, hint) => broadcast(overlayMessages.transcript, { text, hint }),
    level(level) {
      if (tracker.activeId !== null) send(tracker.activeId, overlayMessages.level, { level })
    },
    caption: (text, status) => broadcast(overlayMessages.caption, { text, status }),
    ink: (on) => broadcast(overlayMessages.ink, { on }),
    quiet(on) {
      quiet = on
      broadcast(overlayMessages.quiet, { quiet })
    },

    dispatchToCompanion: (action) => director.onAction(action),
    companionState: (state) => director.fromOthers(state),
    settleCompanion: (by) => director.settle(by),
    companionTurnStarted: () => director.turnStarted(),
    stepThinking: () => director.stepThinking(),
    stepThinkingOver: () => director.stepThinkingOver(),

    agent({ active }) {
      agentActive = active
      broadcast(overlayMessages.agent, { active })
    },

    showStep(displayId, step) {
      endActing()
      moveStep(displayId, {})
      sendStep(displayId, step)
    },
    clearStep: () => clearWith({}),
    clearMark: ({ fade } = {}) => clearWith(fade ? { markOnly: true, fade } : { markOnly: true }),
    startMark: (seed) => broadcast(overlayMessages.markStart, { seed }),
    hideTypeHint: (seed) => broadcast(overlayMessages.hideTypeHint, { seed }),

    showActing(displayId, step) {
      moveStep(displayId, { markOnly: true })
      if (!readiness.isReady(displayId)) return Promise.resolve()
      actingId = displayId
      return landed.ask(displayId, step.seed, () => sendStep(displayId, { ...step, acting: true }))
    },
    unmarkActing() {
      const ack = `u${++unmarks}`
      const unmark = () => sendClear({ markOnly: true, acting: 'unmark', ack })
      if (actingId !== null) return unmarked.ask(actingId, ack, unmark)
      unmark()
      return Promise.resolve()
    },
    releaseActing() {
      endActing()
      unmarked.giveUp()
      sendClear({ markOnly: true, acting: 'release' })
    },

    board(displayId, message) {
      // Whether or not its display is still there: a board that went with it stands no more either.
      if (message.op === 'open' || message.op === 'wipe') keepOnTop(`board ${message.boardId}`, message.op === 'open')
      send(displayId, overlayMessages.board, message)
    },
    boardAlone: (displayId, boardId) =>
      alone.ask(displayId, boardId, () => send(displayId, overlayMessages.board, { op: 'solo', boardId, on: true })),
    onBoardLaid: boardLaid.on,
    onMarkDrawn: markDrawn.on,
    onCompanionState: companionState.on,
    onOverlayBlank: overlayBlank.on,
    onOverlayLost: overlayLost.on,
    onDisplaysChanged: displaysChange.on,
    /** One that throws would fill the log 60 times a second. */
    onPointerSample(listener) {
      let failed = false
      return pointerSample.on((at) => {
        try {
          listener(at)
        } catch (error) {
          if (failed) return
          failed = true
          log(`[overlay] pointer listener failed: ${errorName(error)}`)
          traceError(error)
        }
      })
    },

    displays: () => displays,
    whenReady: () => readiness.whenReady(),
  }

  return {
    bridge,

    /** To be called 60 times a second. */
    poll() {
      const at = ports.cursor()
      pointerSample.emit(at)
      route(at)
    },

    onHotkey: (action: HotkeyAction) => director.onAction(action),

    displaysChanged() {
      const before = displays
      displays = ports.displays()
      for (const { id } of before) if (!displays.some((display) => display.id === id)) forget(id)
      for (const { id, bounds } of displays) send(id, overlayMessages.display, { id, bounds })
      tracker.reset()
      readiness.sync()
      displaysChange.emit()
    },

    /** What the page of one display reports. */
    fromPage: {
      /** It shows nothing yet. */
      ready(displayId: string) {
        const display = displays.find(({ id }) => id === displayId)
        if (display) send(displayId, overlayMessages.display, { id: displayId, bounds: display.bounds })
        send(displayId, overlayMessages.companionState, { state: director.current() })
        if (agentActive) send(displayId, overlayMessages.agent, { active: true })
        if (quiet) send(displayId, overlayMessages.quiet, { quiet })
        forget(displayId)
        tracker.reset()
        readiness.markReady(displayId)
        overlayBlank.emit(displayId)
      },
      /** It has died; `ready` comes when it is back. */
      lost(displayId: string) {
        forget(displayId)
        route()
        overlayLost.emit(displayId)
      },
      actLanded: (displayId: string, { seed }: ActAckMessage) => landed.answer(displayId, seed),
      actUnmarked: (displayId: string, { seed }: ActAckMessage) => unmarked.answer(displayId, seed),
      companionBusy(displayId: string, { busy }: CompanionBusyMessage) {
        tracker.setBusy(displayId, busy)
        route()
      },
      markDrawn: (_displayId: string, { seed }: MarkDrawnMessage) => markDrawn.emit(seed),
      boardAlone: (displayId: string, { boardId }: BoardAloneMessage) => alone.answer(displayId, boardId),
      boardLaid: (_displayId: string, laid: BoardLaidMessage) => boardLaid.emit(laid),
    },

    stop() {
      director.stop()
      landed.giveUp()
      unmarked.giveUp()
      alone.giveUp()
    },
  }
}
