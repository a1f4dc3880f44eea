import { BrowserWindow, ipcMain, type IpcMainEvent, type IpcMainInvokeEvent, type WebContents } from 'electron'
import type { AllowedSenders, CoreMessage, PageCall, PageMessage } from '../../shared/messages'
import { errorName } from '../events'
import { traceError } from '../run'
import { senderEntry } from '../windows'

/** The page that sent a message; a handler compares it when it serves one of several equal windows. */
export type Sender = WebContents

/** Hears a page's message. Whoever may not send it, and whatever does not read, never reaches the handler. */
export function onPageMessage<T extends {}>(message: PageMessage<T>, handler: (payload: T, sender: Sender) => void): () => void {
  const listener = (event: IpcMainEvent, raw: unknown) => {
    if (!mayCome(message.from, event.sender)) return
    const payload = message.read(raw)
    if (payload === null) return
    try {
      handler(payload, event.sender)
    } catch (error) {
      tellFailure(message.name, error)
    }
  }
  ipcMain.on(message.name, listener)
  return () => void ipcMain.removeListener(message.name, listener)
}

/**
 * Answers a page's call, or refuses it as the call's description says. `onRefused` is for the few refusals that leave
 * a log line; the page learns the same in every case.
 */
export function answerPage<T extends {}, Answer>(
  call: PageCall<T, Answer>,
  handler: (payload: T, sender: Sender) => Answer | Promise<Answer>,
  onRefused?: (why: 'sender' | 'payload') => void,
): () => void {
  ipcMain.handle(call.name, async (event: IpcMainInvokeEvent, raw: unknown) => {
    const allowed = mayCome(call.from, event.sender)
    const payload = allowed ? call.read(raw) : null
    if (payload === null) {
      onRefused?.(allowed ? 'payload' : 'sender')
      return refuse(call, allowed)
    }
    try {
      return await handler(payload, event.sender)
    } catch (error) {
      if (error instanceof Refusal) throw error
      // The platform would log the error and hand its message to the page; either can hold what the person typed.
      tellFailure(call.name, error)
      throw new Refusal('the call failed')
    }
  })
  return () => ipcMain.removeHandler(call.name)
}

/** What a refused call gets. A handler uses it for a payload that reads well and still cannot be taken. */
export function refuse<T extends {}, Answer>({ refusal }: PageCall<T, Answer>, maySend = true): Answer {
  if ('error' in refusal) throw new Refusal((maySend && refusal.malformed) || refusal.error)
  return refusal.answer
}

/** Its text is fixed and may reach the page. */
class Refusal extends Error {}

/** A page that has died is told nothing: it asks for all it shows when it is back. */
export function sendToPage<T extends {}>(page: WebContents, message: CoreMessage<T>, payload: T): void {
  if (!page.isDestroyed() && !page.isCrashed()) page.send(message.name, payload)
}

export function sendToWindows<T extends {}>(message: CoreMessage<T>, payload: T): void {
  for (const window of BrowserWindow.getAllWindows()) {
    if (!window.isDestroyed()) sendToPage(window.webContents, message, payload)
  }
}

function tellFailure(name: string, error: unknown): void {
  console.error(`[app] ${name} failed: ${errorName(error)}`)
  traceError(error)
}

function mayCome(from: AllowedSenders, sender: WebContents): boolean {
  const entry = senderEntry(sender)
  return entry !== 'unknown' && (from === 'any' || from.includes(entry))
}
