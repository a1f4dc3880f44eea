import type { PaidPlanCode, Renewal } from '@tovrane/protocol'
import { afterEach, expect, test, vi } from 'vitest'
import { createPayCalls } from './pay-calls'
import { initialPay, payButtons, payReducer, renewingNow, type PayState } from './pay-model'

afterEach(() => vi.unstubAllGlobals())

const PRO: Renewal = { plan: 'pro', period: 'year', currency: 'rub' }
const LITE: Renewal = { ...PRO, plan: 'lite' }

/** A card, and the core's side of its calls, which the test answers. */
function open() {
  const asked: { name: string; payload: unknown; answer: (result: unknown) => Promise<void> }[] = []
  const invoke = (name: string, payload: unknown) =>
    new Promise((resolve) => {
      const answer = async (result: unknown) => {
        resolve(result)
        await new Promise((next) => setTimeout(next))
      }
      asked.push({ name: name.replace('tovrane:billing.', ''), payload, answer })
    })
  vi.stubGlobal('window', { tovrane: { invoke } })
  const card = { state: initialPay('en') }
  const calls = createPayCalls((action) => (card.state = payReducer(card.state, action)))
  const last = (name: string) => asked.findLast((call) => call.name === name)
  return { card, calls, asked, last }
}
const renews = (renewal: Renewal | null) => ({ ok: true, renewal })
const buttons = (state: PayState) => (['lite', 'pro', 'max'] satisfies PaidPlanCode[]).map((plan) => payButtons(state, plan))

test('two presses pay once, and neither pays while a renewal is being stopped', async () => {
  const { calls, card, asked, last } = open()
  const order = { plan: 'pro', period: 'month', currency: 'usd' } as const
  void calls.pay(order)
  void calls.pay(order)
  void calls.cancel()
  expect(asked.map(({ name, payload }) => [name, payload])).toEqual([['checkout', order]])
  expect(card.state.busy).toBe('pro')
  await last('checkout')?.answer({ ok: true })
  expect(card.state).toMatchObject({ busy: null, outcome: 'opened' })
  card.state = payReducer(card.state, { type: 'paid' })
  expect(card.state.outcome).toBeNull()
})

test('an answer from before a renewal was stopped does not bring it back', async () => {
  const { calls, card, last } = open()
  void calls.ask()
  await last('subscription')?.answer(renews(PRO))
  expect(buttons(card.state)).toEqual(['hidden', 'hidden', 'hidden'])
  void calls.ask()
  const early = last('subscription')
  void calls.cancel()
  await last('cancel')?.answer(renews(null))
  expect(card.state).toMatchObject({ outcome: 'cancelled', renewal: null })
  await early?.answer(renews(PRO))
  expect(renewingNow(card.state)).toBeNull()
  await last('subscription')?.answer({ ok: false, error: 'offline' })
  expect(buttons(card.state)).toEqual(['live', 'live', 'live'])
})

test('a renewal whose end was lost on the way is stopped when the server says so', async () => {
  const { calls, card, last } = open()
  for (const [left, outcome] of [[PRO, { error: 'offline' }], [null, 'cancelled']] as const) {
    void calls.cancel()
    await last('cancel')?.answer({ ok: false, error: 'offline' })
    expect(card.state.busy).toBe('cancel')
    await last('subscription')?.answer(renews(left))
    expect(card.state).toMatchObject({ busy: null, outcome })
  }
})

test('a refusal because something renews brings that up, and Lite leaves the way to Pro', async () => {
  const { calls, card, last } = open()
  void calls.ask()
  expect(buttons(card.state)).toEqual(['disabled', 'disabled', 'disabled'])
  await last('subscription')?.answer('nonsense')
  expect(buttons(card.state)).toEqual(['live', 'live', 'live'])
  void calls.pay({ plan: 'max', period: 'month', currency: 'usd' })
  await last('checkout')?.answer({ ok: false, error: 'subscription_active' })
  await last('subscription')?.answer(renews(LITE))
  expect(buttons(card.state)).toEqual(['hidden', 'live', 'hidden'])
  expect(card.state.outcome).toEqual({ error: 'subscription_active' })
})
