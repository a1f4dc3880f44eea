import type { PlanOffer } from '@tovrane/protocol'
import { useEffect, useState } from 'react'
import { readOffer } from '../../../shared/billing-messages'
import { askBilling } from './ask-billing'
import { keepAsking } from './keep-asking'

/** The price list, asked for each time its view opens. An older one stays until there is a newer one. */
export function useOffer(open: boolean): PlanOffer | null {
  const [offer, setOffer] = useState<PlanOffer | null>(null)
  useEffect(() => {
    if (!open) return
    return keepAsking(async () => {
      const list = await askBilling(readOffer, true)
      if (list) setOffer(list)
      return list !== null
    })
  }, [open])
  return offer
}
