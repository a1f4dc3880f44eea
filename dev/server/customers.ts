import { randomUUID } from 'node:crypto'
import type { CheckoutRequest, PaidPlanCode, PlanOffer, PlanStatus, Renewal, SurveyDiscountState, UsageKind } from '@tovrane/protocol'
import practice from '../practice-build.json'
import type { Memory } from './memory'

/** Questions and tasks a month. */
const LIMITS = { lite: { guide: 100, agent: 20 }, pro: { guide: 400, agent: 200 }, max: { guide: null, agent: null } }

export const PRICES = {
  plans: [
    { code: 'lite', monthlyUsd: '5.00', yearlyUsd: '45.00', local: { uzs: 63_000, rub: 390, kzt: 2_500, rubYear: 3_510 }, guideLimit: LIMITS.lite.guide, agentLimit: LIMITS.lite.agent },
    { code: 'pro', monthlyUsd: '10.00', yearlyUsd: '90.00', local: { uzs: 127_000, rub: 790, kzt: 5_000, rubYear: 7_110 }, guideLimit: LIMITS.pro.guide, agentLimit: LIMITS.pro.agent },
    { code: 'max', monthlyUsd: '25.00', yearlyUsd: '225.00', local: { uzs: 318_000, rub: 1_990, kzt: 12_500, rubYear: 17_910 }, guideLimit: LIMITS.max.guide, agentLimit: LIMITS.max.agent },
  ],
  yearlyDiscountPercent: 25,
  contactUrl: practice.CONTACT_URL,
  payments: true,
  surveyDiscount: {
    percent: 15,
    plans: [
      { code: 'lite', monthlyUsd: '4.25', monthlyRub: '331.50' },
      { code: 'pro', monthlyUsd: '8.50', monthlyRub: '671.50' },
      { code: 'max', monthlyUsd: '21.25', monthlyRub: '1691.50' },
    ],
  },
} satisfies PlanOffer

type PromoRefusal = 'promo_not_found' | 'promo_expired' | 'promo_used_up' | 'promo_already_used'

/** Each gives a month. */
const CODES: Record<string, PaidPlanCode | PromoRefusal> = {
  'TRY-LITE': 'lite',
  'TRY-PRO': 'pro',
  'TRY-MAX': 'max',
  'LAST-YEAR': 'promo_expired',
  'SOLD-OUT': 'promo_used_up',
}

export interface Customer {
  plan: PlanStatus
  renewal: Renewal | null
  /** Whether the survey is answered, and what became of its discount. */
  survey: { done: boolean; discount: SurveyDiscountState }
}

interface Order extends CheckoutRequest {
  email: string
}

/** Each person's plan and payments, by their e-mail address. */
export class Customers {
  readonly #known: Record<string, Customer>
  readonly #orders = new Map<string, Order>()
  /** Who has used which promo code. */
  readonly #codes: Record<string, true>

  constructor(memory: Memory) {
    this.#known = memory.table('customers')
    this.#codes = memory.table('codes')
    for (const email of Object.keys(this.#known)) this.#catchUp(email)
  }

  of(email: string): Customer {
    return (this.#known[email] ??= { plan: freePlan(), renewal: null, survey: { done: false, discount: 'none' } })
  }

  forget(email: string): void {
    delete this.#known[email]
  }

  hasLeft(email: string, kind: UsageKind): boolean {
    const { used, limit } = this.of(email).plan[kind]
    return limit === null || used < limit
  }

  /** Counts a question or a task. */
  spend(email: string, kind: UsageKind): void {
    const { plan } = this.of(email)
    const { used, limit } = plan[kind]
    this.of(email).plan = { ...plan, [kind]: { used: used + 1, limit } }
  }

  redeem(email: string, code: string): PaidPlanCode | PromoRefusal {
    const gives = CODES[code.toUpperCase()] ?? 'promo_not_found'
    if (!isPlan(gives)) return gives
    const use = `${email} ${code.toUpperCase()}`
    if (this.#codes[use]) return 'promo_already_used'
    this.#codes[use] = true
    this.#turnOn(email, gives, 1)
    return gives
  }

  /** Answers the payment page's address, or null while something renews that this would not replace. */
  order(email: string, request: CheckoutRequest): string | null {
    const { renewal, survey } = this.of(email)
    if (renewal && !(renewal.plan === 'lite' && request.plan === 'pro')) return null
    const id = randomUUID()
    this.#orders.set(id, { ...request, email })
    const price = priceOf(request, survey.discount === 'available')
    return `https://${practice.PAYMENT_HOSTS}/?${new URLSearchParams({ order: id, plan: request.plan, period: request.period, price })}`
  }

  /** The money of an order has come. Answers whose it was. */
  pay(id: string): string | null {
    const order = this.#orders.get(id)
    if (!order || !this.#orders.delete(id)) return null
    const { email, plan, period, currency } = order
    const customer = this.#turnOn(email, plan, period === 'year' ? 12 : 1)
    customer.renewal = { plan, period, currency }
    if (period === 'month' && customer.survey.discount === 'available') customer.survey = { done: true, discount: 'used' }
    return email
  }

  /** What has ended since the server last ran: the month of a count, or a plan. */
  #catchUp(email: string): void {
    const customer = this.of(email)
    const { plan, renewal } = customer
    const now = new Date().toISOString()
    if (plan.periodEnd <= now) {
      const { periodEnd } = freePlan()
      customer.plan = { ...plan, periodEnd, guide: { ...plan.guide, used: 0 }, agent: { ...plan.agent, used: 0 } }
    }
    if (plan.planEndsAt === null || plan.planEndsAt > now) return
    if (renewal) this.#turnOn(email, renewal.plan, renewal.period === 'year' ? 12 : 1)
    else customer.plan = freePlan()
  }

  #turnOn(email: string, plan: PaidPlanCode, months: number): Customer {
    const customer = this.of(email)
    const end = new Date()
    end.setUTCMonth(end.getUTCMonth() + months)
    const until = end.toISOString()
    customer.plan = {
      ...customer.plan,
      plan,
      guide: { used: customer.plan.guide.used, limit: LIMITS[plan].guide },
      agent: { used: customer.plan.agent.used, limit: LIMITS[plan].agent },
      planEndsAt: until,
      paidThrough: until,
    }
    return customer
  }
}

function freePlan(): PlanStatus {
  const now = new Date()
  const nextMonth = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1))
  return {
    plan: 'free',
    guide: { used: 0, limit: 20 },
    // Enough for each of the sample windows.
    agent: { used: 0, limit: 10 },
    periodEnd: nextMonth.toISOString(),
    planEndsAt: null,
    graceEndsAt: null,
    paidThrough: null,
  }
}

const isPlan = (word: string): word is PaidPlanCode => word in LIMITS

/** As the payment page writes it. */
function priceOf({ plan, period, currency }: CheckoutRequest, isFirstMonth: boolean): string {
  const listed = PRICES.plans.find(({ code }) => code === plan)
  const first = PRICES.surveyDiscount.plans.find(({ code }) => code === plan)
  const year = { usd: listed?.yearlyUsd, rub: listed?.local.rubYear }
  const month = isFirstMonth ? { usd: first?.monthlyUsd, rub: first?.monthlyRub } : { usd: listed?.monthlyUsd, rub: listed?.local.rub }
  const price = (period === 'year' ? year : month)[currency]
  return currency === 'usd' ? `$${price}` : `${price} ₽`
}
