import { app, BrowserWindow } from 'electron'
import { after } from '../clock'
import { FLOATING_LEVEL } from './options'

/** The longest that one prompt keeps the windows lowered. */
export const PROMPT_YIELD_MAX_MS = 120_000
/** The press that brings the app forward is over by then: a card that went up under it would not take it. */
const PRESS_MS = 300

interface LowerableWindow {
  isDestroyed(): boolean
  isAlwaysOnTop(): boolean
  setAlwaysOnTop(on: boolean, level?: typeof FLOATING_LEVEL): void
}

interface PromptYieldPorts {
  windows(): LowerableWindow[]
  /** Follows the app from and to the front; returns what stops it. */
  watchActivity(listener: { resigned(): void; active(): void }): () => void
}

interface Hold {
  /** Nothing tells when this prompt is answered. */
  openEnded: boolean
  cap: NodeJS.Timeout
}

/** Lowers the app's floating windows while the system asks the person something, which they would cover. */
export function createPromptYield({ windows, watchActivity }: PromptYieldPorts) {
  const holds = new Set<Hold>()
  let lowered: LowerableWindow[] = []
  let stopWatching: (() => void) | null = null

  function end(hold: Hold) {
    if (!holds.delete(hold)) return
    clearTimeout(hold.cap)
    if (holds.size > 0) return
    stopWatching?.()
    stopWatching = null
    for (const window of lowered) if (!window.isDestroyed()) window.setAlwaysOnTop(true, FLOATING_LEVEL)
    lowered = []
  }

  function watchReturn() {
    let left = false
    stopWatching ??= watchActivity({
      resigned: () => (left = true),
      active: () => {
        if (!left) return
        const answered = [...holds].filter(({ openEnded }) => openEnded)
        after(PRESS_MS, () => answered.forEach(end))
      },
    })
  }

  return {
    yieldTo(outcome?: Promise<unknown>): void {
      if (holds.size === 0) {
        lowered = windows().filter((window) => !window.isDestroyed() && window.isAlwaysOnTop())
        for (const window of lowered) window.setAlwaysOnTop(false)
      }
      const cap = setTimeout(() => end(hold), PROMPT_YIELD_MAX_MS)
      cap.unref()
      const hold: Hold = { openEnded: outcome === undefined, cap }
      holds.add(hold)
      if (outcome) void outcome.catch(() => {}).then(() => end(hold))
      else watchReturn()
    },
    active: () => holds.size > 0,
  }
}

const promptYield = createPromptYield({
  windows: () => BrowserWindow.getAllWindows(),
  watchActivity({ resigned, active }) {
    app.on('did-resign-active', resigned)
    app.on('did-become-active', active)
    return () => {
      app.removeListener('did-resign-active', resigned)
      app.removeListener('did-become-active', active)
    }
  },
})

/**
 * Call it right before the app raises a system prompt or opens the system settings. The windows come back when
 * `outcome` settles or, without one, when the person has come back to the app.
 */
export function yieldToSystemPrompt(outcome?: Promise<unknown>): void {
  if (process.platform === 'darwin') promptYield.yieldTo(outcome)
}
