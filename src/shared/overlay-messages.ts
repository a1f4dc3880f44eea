import { SHOW_KINDS } from '@tovrane/protocol'
import { z } from 'zod'
import { parseBoardLaidMessage, parseBoardOverlayMessage } from './board-overlay'
import { PointSchema, RectSchema } from './geometry'
import { noPayload, readerOf, type CoreMessage, type PageMessage, type PayloadReader } from './messages'

/** What the companion does beside the pointer. */
export const BASE_STATES = ['idle', 'listening', 'thinking', 'agent'] as const
export type BaseState = (typeof BASE_STATES)[number]

const optionalText = z.string().optional()
/** Says something only when it is set: a false one reads like an absent one. */
const flag = z.boolean().transform((on): boolean | undefined => on || undefined).optional()
/** The same where anything else than a set flag is passed over. */
const looseFlag = z.literal(true).optional().catch(undefined)
/** An empty text says nothing. */
const spokenText = z.string().transform((text) => text || undefined).optional()

const display = z.object({ id: z.string(), bounds: RectSchema })
export type DisplayMessage = z.infer<typeof display>
const parseDisplayMessage = readerOf(display)

const pointer = PointSchema.extend({ displayId: z.string() })
export type PointerMessage = z.infer<typeof pointer>
export const parsePointerMessage = readerOf(pointer)

const companionState = z.object({
  state: z.enum(BASE_STATES),
  /** Leaves the companion at the step it shows. Being idle always does. */
  keepStep: flag,
})
export type CompanionStateMessage = z.infer<typeof companionState>
export const parseCompanionStateMessage = readerOf(companionState)

const level = z.object({ level: z.number().transform((level) => Math.min(1, Math.max(0, level))) })
export const parseLevelMessage = readerOf(level)

const typeHint = z.object({
  text: z.string().min(1),
  /** Drawn inside the field as typed text; otherwise as a pill above it, worded for that. */
  inside: z.boolean(),
  /** The person has begun to type. */
  hidden: looseFlag,
})
/** What the person is to type into the marked field. */
export type OverlayTypeHint = z.infer<typeof typeHint>

const step = z.object({
  target: RectSchema,
  /** Names the step for as long as it shows, and decides how its hand-drawn strokes run. */
  seed: z.string(),
  label: spokenText,
  caption: spokenText,
  cursorLabel: spokenText,
  arrow: z.object({ from: PointSchema, to: PointSchema }).optional(),
  /** The target stands for a single point. */
  point: flag,
  kind: z.enum(SHOW_KINDS).optional().catch(undefined),
  /** The companion flies there at once; the mark waits for its `markStart`. */
  held: looseFlag,
  /** Shown in place of the label. */
  typeHint: typeHint.optional().catch(undefined),
  /** The agent is about to act there. */
  acting: looseFlag,
})
export type StepMessage = z.infer<typeof step>
export const parseStepMessage = readerOf(step)

const transcript = z.object({ text: z.string(), hint: optionalText })
const parseTranscriptMessage = readerOf(transcript)

/** The empty text takes the caption away. `status`: it comes without speech. */
const caption = z.object({ text: z.string(), status: flag })
const parseCaptionMessage = readerOf(caption)

/** Takes away the step with everything that came with it, or only what `markOnly` leaves of that. */
export type ClearMessage =
  | { markOnly?: undefined }
  /** The drawing; the companion returns to the pointer. */
  | { markOnly: true; fade?: true; acting?: undefined }
  /** The mark where the agent acts; the companion stays there. The page answers `ack` once the mark is painted no more. */
  | { markOnly: true; acting: 'unmark'; ack?: string }
  /** The same, and the companion returns to the pointer. */
  | { markOnly: true; acting: 'release' }

const markClear = z.object({
  markOnly: z.literal(true),
  acting: z.enum(['unmark', 'release']).optional().catch(undefined),
  fade: looseFlag,
  ack: optionalText.catch(undefined),
})

/** Never refuses: a clear that does not read clears everything. */
export function parseClearMessage(payload: unknown): ClearMessage {
  const read = markClear.safeParse(payload)
  if (!read.success) return {}
  const { markOnly, acting, fade, ack } = read.data
  if (acting === 'unmark') return ack === undefined ? { markOnly, acting } : { markOnly, acting, ack }
  if (acting === 'release') return { markOnly, acting }
  return fade ? { markOnly, fade } : { markOnly }
}

const quiet = z.object({ quiet: z.boolean() })
const parseQuietMessage = readerOf(quiet)

const agent = z.object({ active: z.boolean() })
const parseAgentOverlayMessage = readerOf(agent)

const ink = z.object({ on: z.boolean() })
const parseInkMessage = readerOf(ink)

const aboutStep = z.object({ seed: z.string() })
export type MarkStartMessage = z.infer<typeof aboutStep>
export type HideTypeHintMessage = z.infer<typeof aboutStep>
export type MarkDrawnMessage = z.infer<typeof aboutStep>
/** `seed` is the acting step's, or the `ack` of the clear that took its mark away. */
export type ActAckMessage = z.infer<typeof aboutStep>
const parseMarkStartMessage: PayloadReader<MarkStartMessage> = readerOf(aboutStep)
const parseHideTypeHintMessage: PayloadReader<HideTypeHintMessage> = readerOf(aboutStep)
const parseMarkDrawnMessage: PayloadReader<MarkDrawnMessage> = readerOf(aboutStep)
const parseActAckMessage: PayloadReader<ActAckMessage> = readerOf(aboutStep)

const boardAlone = z.object({ boardId: z.string() })
export type BoardAloneMessage = z.infer<typeof boardAlone>

const companionBusy = z.object({ busy: z.boolean() })
export type CompanionBusyMessage = z.infer<typeof companionBusy>
const parseCompanionBusyMessage = readerOf(companionBusy)

/** What the core tells the overlays to draw. Points and rectangles are on the screen that all displays share. */
export const overlayMessages = {
  /** This display is yours. */
  display: { name: 'tovrane:overlay.display', read: parseDisplayMessage },
  /** The companion shows on another display now. */
  hide: { name: 'tovrane:overlay.hide', read: noPayload },
  /** It shows on this one, for the step or the board that has called it. */
  show: { name: 'tovrane:overlay.show', read: noPayload },
  pointer: { name: 'tovrane:overlay.pointer', read: parsePointerMessage },
  companionState: { name: 'tovrane:overlay.companionState', read: parseCompanionStateMessage },
  /** How loud the microphone hears the person. */
  level: { name: 'tovrane:overlay.level', read: parseLevelMessage },
  step: { name: 'tovrane:overlay.step', read: parseStepMessage },
  /** The held mark may be drawn. */
  markStart: { name: 'tovrane:overlay.markStart', read: parseMarkStartMessage },
  hideTypeHint: { name: 'tovrane:overlay.hideTypeHint', read: parseHideTypeHintMessage },
  transcript: { name: 'tovrane:overlay.transcript', read: parseTranscriptMessage },
  caption: { name: 'tovrane:overlay.caption', read: parseCaptionMessage },
  clear: { name: 'tovrane:overlay.clear', read: parseClearMessage },
  quiet: { name: 'tovrane:overlay.quiet', read: parseQuietMessage },
  /** The agent is in control, or no longer. */
  agent: { name: 'tovrane:overlay.agent', read: parseAgentOverlayMessage },
  /** The person draws with the pointer while they hold the talk chord. */
  ink: { name: 'tovrane:overlay.ink', read: parseInkMessage },
  board: { name: 'tovrane:overlay.board', read: parseBoardOverlayMessage },
} satisfies Record<string, CoreMessage<{}>>

/** What an overlay's page reports to the core. */
export const overlayReports = {
  /** The page listens, and wants its display and the state of things. */
  ready: { name: 'tovrane:overlay.ready', from: ['overlay'], read: noPayload },
  /** The whole mark stands, its text included. */
  markDrawn: { name: 'tovrane:overlay.markDrawn', from: ['overlay'], read: parseMarkDrawnMessage },
  /** The companion waits beside the place where the agent acts, or will not come there any more. */
  actLanded: { name: 'tovrane:overlay.actLanded', from: ['overlay'], read: parseActAckMessage },
  /** The mark where the agent acts is off the screen. */
  actUnmarked: { name: 'tovrane:overlay.actUnmarked', from: ['overlay'], read: parseActAckMessage },
  /** A step or a board has called the companion to this display, or nothing here needs it any more. */
  companionBusy: { name: 'tovrane:overlay.companionBusy', from: ['overlay'], read: parseCompanionBusyMessage },
  boardLaid: { name: 'tovrane:overlay.boardLaid', from: ['overlay'], read: parseBoardLaidMessage },
  /** Nothing but this board is on the screen. */
  boardAlone: { name: 'tovrane:overlay.boardAlone', from: ['overlay'], read: readerOf(boardAlone) },
} satisfies Record<string, PageMessage<{}>>
