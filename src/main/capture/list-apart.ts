import { utilityProcess } from 'electron'
import { join } from 'node:path'
import { after } from '../clock'
import type { WindowLister } from './window-lister'

export interface ListerRequest {
  id: number
  call: keyof WindowLister
}

/** Without a list when there was none to be had. */
export interface ListerAnswer {
  id: number
  list?: unknown
}

/** No list takes that long; the process waits for a drive that does not answer. */
const HANGS_MS = 5000

/**
 * On Windows the list reads in each program's file what it is called, and holds the thread for as long. `ended` hears when
 * this lister lists no more.
 */
export function listApart(ended: () => void): WindowLister {
  const child = utilityProcess.fork(join(import.meta.dirname, 'lister-process.cjs'), [], { serviceName: 'Tovrane windows' })
  const waiting = new Map<number, (list: unknown) => void>()
  let last = 0

  child.on('message', ({ id, list }: ListerAnswer) => waiting.get(id)?.(list))
  child.once('exit', () => {
    ended()
    for (const give of waiting.values()) give(undefined)
  })

  const ask = (call: ListerRequest['call']) => () =>
    new Promise<unknown>((resolve) => {
      const id = ++last
      const cancelLimit = after(HANGS_MS, () => child.kill())
      waiting.set(id, (list) => {
        cancelLimit()
        waiting.delete(id)
        resolve(list)
      })
      child.postMessage({ id, call } satisfies ListerRequest)
    })
  return { activeWindow: ask('activeWindow'), openWindows: ask('openWindows') }
}
