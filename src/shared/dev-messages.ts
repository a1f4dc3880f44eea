import { z } from 'zod'
import { PointSchema } from './geometry'
import { noPayload, readerOf, type CoreMessage, type PageMessage } from './messages'

const captureResult = z.discriminatedUnion('ok', [
  z.object({
    ok: z.literal(true),
    /** What an image to the server says of itself, but with an id of its own. */
    header: z.object({ id: z.string(), displayId: z.string(), width: z.number(), height: z.number(), kind: z.enum(['full', 'crop']) }),
    /** How long the capture took, during which the app's windows may have been hidden. */
    hiddenMs: z.number(),
    jpegBytes: z.number(),
    dataUrl: z.string(),
  }),
  z.object({ ok: z.literal(false), error: z.string() }),
])
export type CaptureResult = z.infer<typeof captureResult>

const demoPointRequest = PointSchema.extend({ label: z.string().optional() })
export type DemoPointRequest = z.infer<typeof demoPointRequest>
const readRequest = readerOf(demoPointRequest)

/** What the keyboard goes to in the developer's window. */
const devFocus = z.enum(['demo', 'color'])
export type DevFocus = z.infer<typeof devFocus>

/** What the core tells the developer's window. */
export const devMessages = {
  capture: { name: 'tovrane:dev.capture', read: readerOf(captureResult) },
  focus: { name: 'tovrane:dev.focus', read: readerOf(devFocus) },
} satisfies Record<string, CoreMessage<{}>>

export const devReports = {
  /** The page listens. */
  ready: { name: 'tovrane:dev.ready', from: ['dev'], read: noPayload },
  /** Whoever typed something else than numbers reads of it in the log. */
  demoPoint: { name: 'tovrane:dev.demoPoint', from: ['dev'], read: (payload: unknown) => readRequest(payload) ?? 'unreadable' },
} satisfies Record<string, PageMessage<{}>>
