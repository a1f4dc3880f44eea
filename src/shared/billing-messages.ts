import {
  boundedText,
  CheckoutRequestSchema,
  InstantSchema,
  PaidPlanCodeSchema,
  PlanOfferSchema,
  RenewalSchema,
  SurveyAnswersSchema,
  SurveyStatusSchema,
  type CheckoutRequest,
  type PlanOffer,
  type SurveyAnswers,
} from '@tovrane/protocol'
import { z } from 'zod'
import { noPayload, readerOf, type PageCall, type PayloadReader } from './messages'

/** Home's calls about plans and money. Their answers are read again by the page: none that is odd passes for a payment. */
export interface BillingCall<T extends {}, Answer> extends PageCall<T, Answer> {
  readonly readAnswer: PayloadReader<NonNullable<Answer>>
  /** What counts as the answer when there is none, or one that does not read. */
  readonly failed: Answer
}

const refused = <Word extends string>(error: z.ZodType<Word>) => z.object({ ok: z.literal(false), error })
const OFFLINE = { ok: false, error: 'offline' } as const

export const PromoErrorSchema = z.enum([
  'promo_not_found',
  'promo_expired',
  'promo_used_up',
  'promo_already_used',
  'rate_limited',
  /** No answer that can be relied on. */
  'offline',
  'signed_out',
])
export type PromoError = z.infer<typeof PromoErrorSchema>

/** The plan that a promo code has turned on, and until when. */
const RedeemedSchema = z.object({ ok: z.literal(true), plan: PaidPlanCodeSchema, periodEnd: InstantSchema })
export type Redeemed = z.infer<typeof RedeemedSchema>
const RedeemResultSchema = z.union([RedeemedSchema, refused(PromoErrorSchema)])
export type RedeemResult = z.infer<typeof RedeemResultSchema>

export const PayErrorSchema = z.enum([
  'payments_off',
  /** Something renews already. */
  'subscription_active',
  /** The payment service, or the server's own storage, did not answer. */
  'payment_unavailable',
  'rate_limited',
  'offline',
  'signed_out',
  /** The payment page is on no host that takes payments, or the system would not open it. */
  'not_opened',
])
export type PayError = z.infer<typeof PayErrorSchema>

const CheckoutResultSchema = z.union([z.object({ ok: z.literal(true) }), refused(PayErrorSchema)])
export type CheckoutResult = z.infer<typeof CheckoutResultSchema>

/** What renews by itself now, null for nothing. */
const SubscriptionResultSchema = z.union([
  z.object({ ok: z.literal(true), renewal: RenewalSchema.nullable() }),
  refused(PayErrorSchema),
])
export type SubscriptionResult = z.infer<typeof SubscriptionResultSchema>

/** "survey_done": this account has answered before. */
export const SurveyErrorSchema = z.enum(['survey_done', 'rate_limited', 'offline', 'signed_out'])
export type SurveyError = z.infer<typeof SurveyErrorSchema>

const SurveyResultSchema = z.union([
  z.object({ ok: z.literal(true), status: SurveyStatusSchema }),
  refused(SurveyErrorSchema),
])
export type SurveyResult = z.infer<typeof SurveyResultSchema>

/** The price list, or null when it is not to be had. */
export const readOffer: BillingCall<true, PlanOffer | null> = {
  name: 'tovrane:billing.offer',
  from: ['home'],
  read: noPayload,
  refusal: { answer: null },
  readAnswer: readerOf(PlanOfferSchema),
  failed: null,
}

/** Whether a text is a code is for the server to say. */
export const redeemCode: BillingCall<{ code: string }, RedeemResult> = {
  name: 'tovrane:billing.redeem',
  from: ['home'],
  read: readerOf(z.object({ code: boundedText(0, 64) })),
  refusal: { answer: { ok: false, error: 'promo_not_found' } },
  readAnswer: readerOf(RedeemResultSchema),
  failed: OFFLINE,
}

/** Opens a conversation with the people behind the app. The answer is whether it opened. */
export const openContact: BillingCall<true, boolean> = {
  name: 'tovrane:billing.contact',
  from: ['home'],
  read: noPayload,
  refusal: { answer: false },
  readAnswer: readerOf(z.boolean()),
  failed: false,
}

/** Opens a letter to them, or says where to write by hand. */
export type MailResult = { ok: true } | { ok: false; email: string }

export const openMail: BillingCall<true, MailResult> = {
  name: 'tovrane:billing.mail',
  from: ['home'],
  read: noPayload,
  refusal: { answer: { ok: false, email: '' } },
  readAnswer: readerOf(z.union([z.object({ ok: z.literal(true) }), z.object({ ok: z.literal(false), email: z.string() })])),
  failed: { ok: false, email: '' },
}

/** Opens the payment page in the system's browser. Its address never reaches the page that asks. */
export const openCheckout: BillingCall<CheckoutRequest, CheckoutResult> = {
  name: 'tovrane:billing.checkout',
  from: ['home'],
  read: readerOf(CheckoutRequestSchema),
  refusal: { answer: { ok: false, error: 'not_opened' } },
  readAnswer: readerOf(CheckoutResultSchema),
  failed: OFFLINE,
}

export const readSubscription: BillingCall<true, SubscriptionResult> = {
  name: 'tovrane:billing.subscription',
  from: ['home'],
  read: noPayload,
  refusal: { answer: OFFLINE },
  readAnswer: readerOf(SubscriptionResultSchema),
  failed: OFFLINE,
}

/** Stops the renewal. The days that are paid stay. */
export const cancelRenewal: BillingCall<true, SubscriptionResult> = {
  ...readSubscription,
  name: 'tovrane:billing.cancel',
}

export const readSurvey: BillingCall<true, SurveyResult> = {
  name: 'tovrane:billing.survey',
  from: ['home'],
  read: noPayload,
  refusal: { answer: OFFLINE },
  readAnswer: readerOf(SurveyResultSchema),
  failed: OFFLINE,
}

export const answerSurvey: BillingCall<SurveyAnswers, SurveyResult> = {
  ...readSurvey,
  name: 'tovrane:billing.answerSurvey',
  read: readerOf(SurveyAnswersSchema),
}
