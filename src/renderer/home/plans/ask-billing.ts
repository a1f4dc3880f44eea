import type { BillingCall } from '../../../shared/billing-messages'
import { askCore } from '../../shared/bridge'

/** Never rejects: a failed call, and an answer that does not read, count as no answer. */
export async function askBilling<T extends {}, Answer>(call: BillingCall<T, Answer>, payload: T): Promise<Answer> {
  const answer = await askCore(call, payload).catch(() => null)
  return call.readAnswer(answer) ?? call.failed
}
