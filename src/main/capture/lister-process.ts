/** Lists windows in a process of its own, for `listApart`. */
import type { ListerAnswer, ListerRequest } from './list-apart'

const listing = import('./system-windows')
// Each request hears of it; unheard it would end the process before there is one.
listing.catch(() => {})

process.parentPort.on('message', ({ data: { id, call } }: { data: ListerRequest }) => {
  const answer = (list?: unknown) => process.parentPort.postMessage({ id, list } satisfies ListerAnswer)
  listing.then(({ systemWindows }) => systemWindows[call]()).then(answer, () => answer())
})
