import type { CheckoutRequest } from '@tovrane/protocol'
import { cancelRenewal, openCheckout, readSubscription } from '../../../shared/billing-messages'
import { askBilling } from './ask-billing'
import type { PayAction } from './pay-model'

/**
 * The calls of one card that sells plans. It pays or stops a renewal one at a time, however fast the presses come, and of
 * its questions for what renews only the newest is listened to: an older answer may know nothing of a renewal that was
 * stopped since.
 */
export function createPayCalls(tell: (action: PayAction) => void) {
  let newest = 0
  let isBusy = false

  /** Answers whether it is known now, or asked elsewhere. */
  async function ask(): Promise<boolean> {
    const question = ++newest
    const result = await askBilling(readSubscription, true)
    if (question !== newest) return true
    tell({ type: 'subscription', result })
    return result.ok
  }

  return {
    ask,
    /** Nobody waits for the answer any more. */
    forget: () => void newest++,
    async pay(order: CheckoutRequest) {
      if (isBusy) return
      isBusy = true
      tell({ type: 'checkout', plan: order.plan })
      const result = await askBilling(openCheckout, order)
      isBusy = false
      tell({ type: 'checkoutDone', result })
      if (!result.ok && result.error === 'subscription_active') await ask()
    },
    async cancel() {
      if (isBusy) return
      isBusy = true
      tell({ type: 'cancel' })
      const answer = await askBilling(cancelRenewal, true)
      // One that was lost may have stopped it all the same.
      const now = answer.ok ? answer : await askBilling(readSubscription, true)
      isBusy = false
      tell({ type: 'cancelDone', result: now.ok && !now.renewal ? now : answer })
      await ask()
    },
  }
}
