import { EventEmitter } from 'node:events'
import { desktop } from './desktop'
import { appPlatform } from './host'
import { changeSurface, sendChanged, surface } from './surfaces'

/** Which window has the keyboard, and which had it before. */
class Focus extends EventEmitter<{ changed: [now: number | null, before: number | null] }> {
  /** The last one has it; those before get it back when it goes away. Null stands for a window after which nobody gets it. */
  #history: (number | null)[] = []
  /** The window that was given it and has not told yet that it came. */
  #awaited: number | null = null

  constructor() {
    super()
    this.setMaxListeners(0)
    desktop.on('blank', () => this.#bring(this.current()))
  }

  current(): number | null {
    return this.#history.at(-1) ?? null
  }

  /** Whether the app is the active one: a panel leaves that as it was, and so does the app's last window when it goes. */
  appIsActive(): boolean {
    const front = this.#history[this.#frontAt()]
    return front === null || (front !== undefined && surface(front)?.sample === false)
  }

  /** The person went to this window: its listeners hear it before anything that the person does there. */
  taken(id: number): void {
    this.#awaited = null
    const before = this.current()
    if (this.#set(id)) this.emit('changed', id, before)
  }

  /** The window's page tells that it has the keyboard. What comes late from one that had it before counts for nothing. */
  arrived(id: number): void {
    if (surface(id)?.visible === false) return
    if (this.#awaited === null || this.#awaited === id) this.taken(id)
  }

  give(id: number): void {
    const before = this.current()
    // The browser gives the keyboard to no frame that it takes for hidden.
    sendChanged()
    this.#bring(id)
    if (this.#set(id)) this.#emitLater(id, before)
  }

  /** The window cannot have the keyboard any more: whoever had it before gets it, on macOS only within the active app. */
  leave(id: number): void {
    const view = surface(id)
    this.#leave(id, appPlatform === 'darwin' && view?.sample === false && !view.panel)
  }

  /** The same, but nobody gets it. */
  lose(id: number): void {
    this.#leave(id, true)
  }

  #leave(id: number, lost: boolean): void {
    const had = this.current() === id
    if (lost && this.#history[this.#frontAt()] === id) this.#history[this.#frontAt()] = null
    this.#history = this.#history.filter((other) => other === null || (other !== id && surface(other)?.visible))
    // Also when another one had it: after a click into another frame the browser may still take this one for the focused
    // one, and then nobody gets the keys. Told once this run is over, since a window may come back in it to take them.
    queueMicrotask(() => this.#bring(this.current()))
    if (!had) return
    const next = this.current()
    if (next !== null) changeSurface(next, { front: true })
    this.#emitLater(next, id)
  }

  #bring(id: number | null): void {
    this.#awaited = id
    desktop.tell({ kind: 'focus', id })
  }

  #set(id: number): boolean {
    const before = this.current()
    if (before === id) return false
    if (before !== null) changeSurface(before, { front: false })
    changeSurface(id, { front: true })
    this.#history = [...this.#history.filter((other) => other !== id && (other !== null || isPanel(id))), id]
    return true
  }

  /** The place of the active program's window. */
  #frontAt(): number {
    return this.#history.findLastIndex((id) => id === null || !isPanel(id))
  }

  /** The system tells of a change after the call that caused it. */
  #emitLater(now: number | null, before: number | null): void {
    setImmediate(() => this.emit('changed', now, before))
  }
}

/** What takes the keyboard and leaves the active program as it is. */
function isPanel(id: number): boolean {
  return appPlatform === 'darwin' && surface(id)?.panel === true
}

export const focus = new Focus()
