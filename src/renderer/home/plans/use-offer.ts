import type { PlanOffer } from '@tovrane/protocol'
import { useEffect, useState } from 'react'
import { readOffer } from '../../../shared/billing-messages'
import { askBilling } from './ask-billing'

const RETRY_MS = 5_000

/** The price list, asked for each time its view opens, until it comes. An older one stays until there is a newer one. */
export function useOffer(open: boolean): PlanOffer | null {
  const [offer, setOffer] = useState<PlanOffer | null>(null)
  useEffect(() => {
    if (!open) return
    let isOver = false
    let retry: ReturnType<typeof setTimeout> | undefined
    const ask = async () => {
      const list = await askBilling(readOffer, true)
      if (isOver) return
      clearTimeout(retry)
      if (list) setOffer(list)
      else retry = setTimeout(askAgain, RETRY_MS)
    }
    // Home stays on its view while it is hidden, and there may be a network by the time it shows again.
    const askAgain = () => void (document.hidden || ask())
    void ask()
    document.addEventListener('visibilitychange', askAgain)
    return () => {
      isOver = true
      clearTimeout(retry)
      document.removeEventListener('visibilitychange', askAgain)
    }
  }, [open])
  return offer
}
