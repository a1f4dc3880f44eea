import { BrowserWindow, screen } from 'electron'
import { boardBarMessages, boardBarReports, type BoardBarButton, type BoardBarOutcome } from '../../shared/board-bar'
import { isInRect, toLocalRect, type Point, type Rect } from '../../shared/geometry'
import { after } from '../clock'
import { stopAll } from '../events'
import { talkChordHeld } from '../input'
import { onPageMessage, sendToPage } from '../messages'
import { keepFocusWithPerson } from '../notch'
import {
  applyFloatingBehavior,
  concealWindow,
  keepOverlayPlaced,
  loadRenderer,
  notchWindowOptions,
  onWindowsShown,
  placeWindow,
  revealWindow,
  sameBounds,
  setClickThrough,
  takesMouseAt,
} from '../windows'

/** How long a button tells what became of its press. */
const TOLD_MS = { done: 1200, failed: 4000 }
/** A paper held still for so long is let go: the release may have got lost. */
const STILL_MS = 5000

interface BoardBarDeps {
  /** Whether a press there is one on the notch. */
  notchCovers(point: Point): boolean
  onPointerSample(listener: (at: Point) => void): () => void
  /** Answers whether the button has done what it says. */
  onPress(button: BoardBarButton): Promise<boolean>
  onDrag(step: Point): void
  onDragEnd(): void
}

export interface BoardBar {
  /** Lies over a board's paper, or follows it there. `work` is the work area of its display. */
  show(paper: Rect, work: Rect): void
  hide(): void
  stop(): void
}

/**
 * The part of a board that takes the mouse, since the overlay that draws it lets every press through: its paper, to drag
 * it by, and a few buttons in the paper's corner.
 */
export function createBoardBar({ notchCovers, onPointerSample, onPress, onDrag, onDragEnd }: BoardBarDeps): BoardBar {
  const window = new BrowserWindow(notchWindowOptions(process.platform))
  const page = window.webContents
  let shown: { paper: Rect; bounds: Rect } | null = null
  /** The page listens. While it does not, nobody could let go of what it takes. */
  let isAlive = false
  let takesMouse = false
  let hold: { at: Point; movedAt: number } | null = null
  /** Of the presses on the board that is shown. */
  let outcomes = new Map<BoardBarButton, BoardBarOutcome>()

  const covers = (at: Point) => shown !== null && isInRect(at, shown.paper) && !notchCovers(at)
  const focus = process.platform === 'darwin' ? keepFocusWithPerson('board', () => covers(screen.getCursorScreenPoint())) : null

  function tellPage() {
    const paper = shown && toLocalRect(shown.paper, shown.bounds)
    if (!window.isDestroyed()) sendToPage(page, boardBarMessages.state, { paper, outcomes: Object.fromEntries(outcomes) })
  }

  function followPointer(at: Point) {
    if (hold) drag(hold, at)
    // The pointer runs ahead of the paper that it drags.
    const takes = isAlive && !talkChordHeld() && (hold !== null || covers(at))
    if (takes === takesMouse) return
    takesMouse = takes
    setClickThrough(window, !takes)
  }

  function drag({ at, movedAt }: { at: Point; movedAt: number }, to: Point) {
    const step = { x: to.x - at.x, y: to.y - at.y }
    const isStill = step.x === 0 && step.y === 0
    if (talkChordHeld() || (isStill && performance.now() - movedAt > STILL_MS)) return letGo()
    if (isStill) return
    hold = { at: to, movedAt: performance.now() }
    onDrag(step)
  }

  function takeHold({ x, y }: Point) {
    if (!shown || talkChordHeld()) return
    focus?.grabbed()
    // The pointer may have moved on since.
    hold ??= { at: { x: shown.bounds.x + x, y: shown.bounds.y + y }, movedAt: performance.now() }
  }

  function letGo() {
    if (hold) onDragEnd()
    hold = null
    focus?.released()
  }

  function hide() {
    if (!shown) return
    shown = null
    letGo()
    outcomes = new Map()
    if (window.isDestroyed()) return
    followPointer(screen.getCursorScreenPoint())
    tellPage()
    concealWindow(window)
  }

  function pageGone() {
    isAlive = false
    letGo()
    followPointer(screen.getCursorScreenPoint())
  }

  async function press(button: BoardBarButton) {
    const own = outcomes
    if (own.get(button) === 'busy') return
    const tell = (outcome: BoardBarOutcome) => {
      own.set(button, outcome)
      if (own === outcomes) tellPage()
    }
    tell('busy')
    const outcome = (await onPress(button)) ? 'done' : 'failed'
    tell(outcome)
    after(TOLD_MS[outcome], () => {
      if (own.get(button) !== outcome) return
      own.delete(button)
      tellPage()
    })
  }

  applyFloatingBehavior(window)
  setClickThrough(window, true)
  takesMouseAt(window, covers)
  const checkPlace = keepOverlayPlaced(window, 'board', () => shown?.bounds)
  loadRenderer(window, 'boardbar')
  page.on('did-start-loading', pageGone)
  page.on('render-process-gone', pageGone)

  const stops = [
    onPageMessage(boardBarReports.ready, () => {
      isAlive = true
      tellPage()
    }),
    onPageMessage(boardBarReports.press, (button) => {
      focus?.clicked()
      if (!talkChordHeld()) void press(button)
    }),
    onPageMessage(boardBarReports.hold, takeHold),
    onPageMessage(boardBarReports.letGo, letGo),
    onPointerSample(followPointer),
    onWindowsShown(() => {
      if (!shown || window.isDestroyed()) return
      placeWindow(window, shown.bounds)
      checkPlace()
      window.moveTop()
    }),
    focus?.stop,
  ]
  window.on('closed', () => stopAll(stops.splice(0)))

  return {
    show(paper, bounds) {
      if (window.isDestroyed()) return
      const before = shown
      shown = { paper, bounds }
      if (!before || !sameBounds(before.bounds, bounds)) placeWindow(window, bounds)
      tellPage()
      if (before) return
      revealWindow(window)
      window.moveTop()
    },
    hide,
    stop() {
      hide()
      if (!window.isDestroyed()) window.destroy()
    },
  }
}
