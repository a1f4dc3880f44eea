import { app, screen } from 'electron'
import type { DisplayInfo, TurnId } from '@tovrane/protocol'
import type { Point } from '../../shared/geometry'
import type { BaseState } from '../../shared/overlay-messages'
import { readOpenWindows } from '../capture'
import { stopAll } from '../events'
import { setBoardEscape } from '../input'
import type { ProtocolClient } from '../net'
import { notchPlace, notchReachRect } from '../notch'
import type { OverlayBridge } from '../overlay'
import { getSettings } from '../settings'
import type { VoiceHandle } from '../voice'
import type { OverlayWindows } from '../windows'
import { createBoardBar, type BoardBar } from './board-bar'
import { BoardController } from './board-controller'
import { createBoardExport } from './board-export'
import { createBoardWire } from './board-wire'

/** Of a voice at its usual speed. */
const LETTER_MS = 70

interface BoardsDeps {
  /** Null on a platform without a connection. */
  client: Pick<ProtocolClient, 'on' | 'send'> | null
  voice: VoiceHandle
  overlay: OverlayBridge
  overlays: OverlayWindows
  /** Whether a walkthrough is under way. */
  walkLive(): boolean
  /** Whether a press there is one on the notch. */
  notchCovers(point: Point): boolean
  /** A test run shows boards without their buttons. */
  hasBar: boolean
}

export interface BoardsHandle {
  /** Lets others than the server show a board. */
  readonly controller: Pick<BoardController, 'open' | 'part' | 'answerPlayed' | 'end'>
  /** Something else is about to be drawn where a board may stand. */
  makeWay(): void
  stop(): void
}

/** Starts what explains things on boards. It has to hear the turns after the walkthrough, whose marks come first. */
export function startBoards(deps: BoardsDeps): BoardsHandle {
  const { client, voice, overlay, overlays, walkLive, notchCovers, hasBar } = deps
  const log = (line: string) => console.info(line)
  let askedTurn: TurnId | null = null
  let companion: BaseState = 'idle'
  /** The turns that an Esc would stop. */
  const turns = new Set<TurnId>()
  let bar: BoardBar | null = null

  const controller = new BoardController({
    overlay: overlay.board,
    displays: overlay.displays,
    room,
    cursor: () => screen.getCursorScreenPoint(),
    openWindows: readOpenWindows,
    letterMs: () => LETTER_MS / getSettings().voice.speed,
    gone: (boardId, reason) => wire.gone(boardId, reason),
    changed: showBar,
    log,
  })
  const wire = createBoardWire({ controller, answerTurn: () => askedTurn, send: (message) => void client?.send(message), log })
  const boardExport = createBoardExport({
    current: () => controller.current,
    showAlone: ({ id, display }) => overlay.boardAlone(display.id, id),
    showAll: ({ id, display }) => overlay.board(display.id, { op: 'solo', boardId: id, on: false }),
    pageOn(displayId) {
      const window = overlays.get(displayId)
      return window && !window.isDestroyed() ? window.webContents : null
    },
    downloads: () => app.getPath('downloads'),
    uiLang: () => getSettings().voice.uiLang,
    log,
  })

  /** Who has just pressed "Download" still wants the picture. */
  async function oncePhotographed(close: () => void) {
    const board = controller.current
    await boardExport.photographed()
    if (controller.current === board) close()
  }

  function showBar() {
    const board = controller.current
    if (!hasBar) return
    if (!board?.isSeen) return bar?.hide()
    bar ??= createBoardBar({
      notchCovers,
      onPointerSample: overlay.onPointerSample,
      async onPress(button) {
        if (button !== 'close') return button === 'copy' ? boardExport.copy() : boardExport.save()
        await oncePhotographed(() => controller.close('x'))
        return true
      },
      onDrag: (step) => controller.current?.drag(step),
      onDragEnd: () => controller.current?.dragEnd(),
    })
    bar.show(board.rect, board.work)
  }

  const stops = [
    client?.on('message', wire.onServerMessage),
    client?.on('status', (status) => {
      // What one person asked is nothing for the next.
      if (status === 'signedOut') controller.close('clear')
    }),
    voice.questions.on('asking', ({ turnId }) => {
      askedTurn = turnId
      turns.add(turnId)
      controller.cancelled()
    }),
    voice.onHoldTurn((turnId) => {
      if (turnId === null) return
      turns.add(turnId)
      controller.cancelled()
    }),
    voice.onTurnEnd((turnId) => {
      turns.delete(turnId)
      controller.turnEnded(turnId)
    }),
    voice.onSentencePlaying((turnId, index) => {
      turns.add(turnId)
      if (index === 0) controller.answerStarted(turnId)
      controller.sentencePlaying(wire.tag(turnId, index), turnId, index)
    }),
    voice.onSentenceWords((turnId, index, _text, spoken) => controller.words(turnId, index, spoken)),
    voice.onAnswerPlayed((turnId) => controller.answerPlayed(turnId)),
    overlay.onCompanionState((state) => {
      companion = state
      if (state === 'agent') controller.close('show')
    }),
    overlay.onBoardLaid((laid) => controller.laid(laid)),
    overlay.onOverlayBlank((displayId) => controller.overlayGone(displayId)),
    overlay.onOverlayLost((displayId) => controller.overlayGone(displayId)),
    overlay.onDisplaysChanged(() => controller.displaysChanged()),
  ]
  setBoardEscape({
    busy: () => turns.size > 0 || companion !== 'idle' || walkLive(),
    esc() {
      const isSeen = controller.current?.isSeen ?? false
      void oncePhotographed(() => controller.esc())
      return isSeen
    },
    cancelled: () => controller.cancelled(),
  })
  voice.setBoardPointer((ink) => controller.pointedAt(ink))

  return {
    controller,
    makeWay: () => controller.close('show'),
    stop() {
      setBoardEscape(null)
      voice.setBoardPointer(null)
      stopAll(stops.splice(0))
      controller.close('clear')
      bar?.stop()
    },
  }
}

/** What a display has free, and what the notch can ever cover of it. */
function room({ id, bounds }: DisplayInfo) {
  const display = screen.getAllDisplays().find((each) => String(each.id) === id)
  const work = display?.workArea ?? bounds
  return { work, notch: notchReachRect(notchPlace([{ id: Number(id), bounds, workArea: work }], bounds, process.platform)) }
}
