import { z } from 'zod'
import { PointSchema, RectSchema, type Rect, type Size } from './geometry'
import { noPayload, readerOf, type CoreMessage, type PageMessage } from './messages'

export const BOARD_BAR_BUTTONS = ['download', 'copy', 'close'] as const
const button = z.enum(BOARD_BAR_BUTTONS)
export type BoardBarButton = z.infer<typeof button>

/** What became of a press. */
const outcome = z.enum(['busy', 'done', 'failed'])
export type BoardBarOutcome = z.infer<typeof outcome>

const boardBarState = z.object({
  /** The board's paper, from the window's corner; null while there is none. */
  paper: RectSchema.nullable(),
  /** Of the buttons that were just pressed. */
  outcomes: z.partialRecord(button, outcome),
})
export type BoardBarState = z.infer<typeof boardBarState>

/** What the core tells the board bar's page. */
export const boardBarMessages = {
  state: { name: 'tovrane:boardBar.state', read: readerOf(boardBarState) },
} satisfies Record<string, CoreMessage<{}>>

/** What the board bar's page tells the core. */
export const boardBarReports = {
  /** The page listens now. */
  ready: { name: 'tovrane:boardBar.ready', from: ['boardbar'], read: noPayload },
  press: { name: 'tovrane:boardBar.press', from: ['boardbar'], read: readerOf(button) },
  /** Where in the window the person takes hold of the paper. */
  hold: { name: 'tovrane:boardBar.hold', from: ['boardbar'], read: readerOf(PointSchema) },
  letGo: { name: 'tovrane:boardBar.letGo', from: ['boardbar'], read: noPayload },
} satisfies Record<string, PageMessage<{}>>

const BUTTON = 26
const GAP = 2
const PADDING = 3
/** From the paper's top and right edges. */
const INSET = 8

/** The pill that holds so many buttons. */
export function boardBarSize(buttons: number): Size {
  return { width: buttons * BUTTON + (buttons - 1) * GAP + 2 * PADDING, height: BUTTON + 2 * PADDING }
}

/** Where the pill lies on a board's paper. */
export function boardBarRect(paper: Rect, buttons: number): Rect {
  const size = boardBarSize(buttons)
  return { x: paper.x + paper.width - INSET - size.width, y: paper.y + INSET, ...size }
}
