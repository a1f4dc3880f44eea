import type { UiLang } from '@tovrane/i18n'
import type { BillingPeriod, PaidPlanCode, PlanStatus } from '@tovrane/protocol'
import { useEffect, useReducer, useState } from 'react'
import { keepAsking } from './keep-asking'
import { createPayCalls } from './pay-calls'
import { initialPay, paidCurrency, paidKey, payReducer, type PayState } from './pay-model'
import type { ShownCurrency } from './prices'

export interface PayHandle {
  state: PayState
  setPeriod(period: BillingPeriod): void
  setCurrency(currency: ShownCurrency): void
  pay(plan: PaidPlanCode): void
  cancel(): void
}

/** Payment on a card of Home. Null while the card takes none; what was chosen on it stays for the next time. */
export function usePay(enabled: boolean, status: PlanStatus | null, lang: UiLang): PayHandle | null {
  const [state, tell] = useReducer(payReducer, lang, initialPay)
  const [calls] = useState(() => createPayCalls(tell))
  const paid = paidKey(status)

  useEffect(() => {
    if (enabled) tell({ type: 'open' })
  }, [enabled])
  useEffect(() => {
    // A payment that lands changes it.
    if (paid) tell({ type: 'paid' })
    if (!enabled) return
    const stop = keepAsking(calls.ask)
    return () => {
      stop()
      calls.forget()
    }
  }, [enabled, paid, calls])

  if (!enabled) return null
  const { period, currency } = state
  return {
    state,
    setPeriod: (period) => tell({ type: 'period', period }),
    setCurrency: (currency) => tell({ type: 'currency', currency }),
    pay: (plan) => void calls.pay({ plan, period, currency: paidCurrency(currency) }),
    cancel: () => void calls.cancel(),
  }
}
