import { useEffect, useState } from 'react'
import type { CoreState } from '../../shared/messages'
import { followCore } from './bridge'

/** What the core has of something, kept up to date; `before` until its first answer. */
export function useCoreState<T extends {}, Before = T>(state: CoreState<T>, before: Before): T | Before {
  const [now, setNow] = useState<T | Before>(before)
  useEffect(() => followCore(state, setNow), [state])
  return now
}
