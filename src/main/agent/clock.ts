import { after } from '../clock'
import type { AgentClock } from './system'

export const agentClock: AgentClock = {
  now: () => performance.now(),
  pause: (ms, signal) =>
    new Promise((resolve) => {
      if (signal?.aborted) return resolve()
      const cancel = after(ms, done)
      signal?.addEventListener('abort', done)
      function done() {
        cancel()
        signal?.removeEventListener('abort', done)
        resolve()
      }
    }),
}

const LOOK_MS = 100

/** Waits for as long as something is so, and not once the signal is raised. */
export async function pauseWhile(clock: AgentClock, isSo: () => boolean, signal: AbortSignal): Promise<void> {
  while (isSo() && !signal.aborted) await clock.pause(LOOK_MS, signal)
}

/** Waits for something, however it ends, but no longer than so many milliseconds and not once the signal is raised. */
export async function atMost(clock: AgentClock, ms: number, wait: Promise<unknown>, signal: AbortSignal): Promise<void> {
  const done = new AbortController()
  await Promise.race([wait.catch(() => {}), clock.pause(ms, AbortSignal.any([signal, done.signal]))])
  done.abort()
}
