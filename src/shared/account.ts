import { boundedText, LimitReasonSchema, PlanStatusSchema, UsageKindSchema, type PlanStatus } from '@tovrane/protocol'
import { z } from 'zod'

/** Who is signed in, as every window may know it. */
export const AuthViewSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('signedOut') }),
  /** A code went to `email`; a new one may be asked for from `resendAt` on (epoch ms). */
  z.object({ kind: z.literal('codeSent'), email: z.string(), resendAt: z.number() }),
  z.object({ kind: z.literal('signedIn'), email: z.string() }),
])
export type AuthView = z.infer<typeof AuthViewSchema>

/** The account as every window sees it. Signed in without a plan: the server hasn't said which one yet. */
export const AccountStateSchema = z.object({ auth: AuthViewSchema, plan: PlanStatusSchema.nullable() })
export interface AccountState {
  auth: AuthView
  plan: PlanStatus | null
}

/** The server refused a question. `at` is when the core heard so (epoch ms). */
export const LimitEventSchema = z.object({
  kind: UsageKindSchema,
  reason: LimitReasonSchema,
  status: PlanStatusSchema,
  at: z.number(),
})
export type LimitEvent = z.infer<typeof LimitEventSchema>

export const RequestCodeErrorSchema = z.enum(['invalid_email', 'rate_limited', 'email_unavailable', 'offline'])
export type RequestCodeError = z.infer<typeof RequestCodeErrorSchema>

export const RequestCodeResultSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true), resendAt: z.number() }),
  z.object({ ok: z.literal(false), error: RequestCodeErrorSchema, retryAt: z.number().optional() }),
])
export type RequestCodeResult = z.infer<typeof RequestCodeResultSchema>

export const VerifyErrorSchema = z.enum([
  'invalid_code',
  'code_expired',
  'too_many_attempts',
  'rate_limited',
  'offline',
])
export type VerifyError = z.infer<typeof VerifyErrorSchema>

export const VerifyResultSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true) }),
  z.object({ ok: z.literal(false), error: VerifyErrorSchema }),
])
export type VerifyResult = z.infer<typeof VerifyResultSchema>

/** "offline": nobody can tell yet whether the account is gone. "unsent": it stays, since nothing reached the server. */
export const DeleteAccountErrorSchema = z.enum(['failed', 'offline', 'unsent', 'signedOut'])
export type DeleteAccountError = z.infer<typeof DeleteAccountErrorSchema>

/** Strict, so that nothing but a plain yes is ever taken for a deletion that took place. */
export const DeleteAccountResultSchema = z.discriminatedUnion('ok', [
  z.strictObject({ ok: z.literal(true) }),
  z.strictObject({ ok: z.literal(false), error: DeleteAccountErrorSchema }),
])
export type DeleteAccountResult = z.infer<typeof DeleteAccountResultSchema>

export const RequestCodePayloadSchema = z.object({ email: boundedText(0, 254) })

export const VerifyPayloadSchema = z.object({
  code: boundedText(0, 6),
  /** False keeps the session in memory, until the quit. */
  remember: z.boolean().optional(),
  /** The person ticked the box that accepts the terms and the privacy policy. */
  consent: z.literal(true).optional(),
})
