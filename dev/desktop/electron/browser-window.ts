import { EventEmitter } from 'node:events'
import { desktop } from '../computer/desktop'
import { broughtInto, inWholePixels } from '../computer/displays'
import { focus } from '../computer/focus'
import { appPlatform } from '../computer/host'
import type { Rect, SurfaceView } from '../computer/page-messages'
import { displayMatching, screen } from '../computer/screen'
import { hearSurface, lastPressed } from '../computer/surface-input'
import { backOf, changeSurface, frontOf, nextSurfaceId, pageBounds, removeSurface, showSurface, surface, type Level } from '../computer/surfaces'
import { protectedWindows } from './capture'
import { WebContents } from './web-contents'
import { viewOf, wholeRect } from './window-view'

const all = new Map<number, BrowserWindow>()

export class BrowserWindow extends EventEmitter {
  readonly id = nextSurfaceId()
  readonly webContents: WebContents
  #level: Level
  #destroyed = false
  #minimized = false
  #black = false
  #title: string
  #resizable: boolean
  /** A page that is not slowed down while its window is hidden does not learn of it either. */
  readonly #throttled: boolean

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super()
    this.setMaxListeners(0)
    this.webContents = new WebContents(this.id, options.webPreferences ?? {}, (message) => hearSurface(this.id, message, this))
    this.#level = options.alwaysOnTop ? 'floating' : 'normal'
    this.#title = options.title ?? 'Electron'
    this.#resizable = options.resizable ?? true
    this.#throttled = options.webPreferences?.backgroundThrottling ?? true
    showSurface(viewOf(this.id, options))
    all.set(this.id, this)
    this.webContents.on('page-title-updated', (event: unknown, title: string) => {
      this.setTitle(title)
      this.emit('page-title-updated', event, title, true)
    })
    this.webContents.once('did-finish-load', () => this.emit('ready-to-show'))
    announce('window', this)
    if (options.show ?? true) this.focus()
  }

  static getAllWindows = () => [...all.values()]
  static fromId = (id: number) => all.get(id) ?? null
  static fromWebContents = (page: { id: number }) => all.get(page.id) ?? null
  static getFocusedWindow = () => all.get(focus.current() ?? -1) ?? null

  loadURL(url: string): Promise<void> {
    changeSurface(this.id, { name: /([\w-]+)\/index\.html(?:[?#]|$)/.exec(url)?.[1] ?? 'page' })
    return this.webContents.loadURL(url)
  }

  isDestroyed = () => this.#destroyed
  isVisible = () => this.#view().visible && !this.#minimized
  isFocused = () => focus.current() === this.id
  isMinimized = () => this.#minimized
  isAlwaysOnTop = () => this.#level !== 'normal'
  isFocusable = () => this.#view().focusable
  isResizable = () => this.#resizable
  isMovable = () => this.#view().movable
  isContentProtected = () => protectedWindows.has(this.id)
  getTitle = () => this.#title
  getOpacity = () => this.#view().opacity
  getBounds = () => ({ ...this.#view().bounds })
  getContentBounds = () => pageBounds(this.#view())
  getNormalBounds = () => this.getBounds()
  getMediaSourceId = () => `window:${this.id}:0`
  getNativeWindowHandle = () => {
    const handle = Buffer.alloc(8)
    handle.writeUInt32LE(this.id)
    return handle
  }

  getSize(): number[] {
    const { width, height } = this.#view().bounds
    return [width, height]
  }

  getPosition(): number[] {
    const { x, y } = this.#view().bounds
    return [x, y]
  }

  show(): void {
    this.showInactive()
    this.focus()
  }

  showInactive(): void {
    const shown = this.isVisible()
    this.#minimized = false
    this.#change({ visible: true, pageVisible: true, z: frontOf(this.#level) })
    if (shown) return
    if (this.#black) this.setBackgroundColor('transparent')
    this.#black = false
    this.#emitLater('show')
  }

  hide(): void {
    if (!this.#view().visible) return
    this.#change({ visible: false, pageVisible: !this.#throttled })
    if (appPlatform === 'win32') focus.lose(this.id)
    else focus.leave(this.id)
    this.#emitLater('hide')
  }

  /** The window comes forward; the system may leave the keyboard with the person's program. */
  focus(): void {
    if (!this.isVisible() || !this.isFocusable()) return
    this.moveTop()
    if (mayTakeKeyboard(this)) focus.give(this.id)
  }

  /** The system lets it have the keyboard, whoever has it. */
  takeKeyboard(): void {
    this.moveTop()
    focus.give(this.id)
  }

  /** On macOS the window goes behind all others of its level and keeps the keyboard if it has it. */
  blur(): void {
    if (appPlatform === 'darwin') this.#change({ z: backOf(this.#level) })
    else focus.lose(this.id)
  }

  moveTop(): void {
    this.#change({ z: frontOf(this.#level) })
  }

  minimize(): void {
    this.#minimized = true
    this.#change({ visible: false, pageVisible: !this.#throttled })
    focus.leave(this.id)
    this.#emitLater('minimize')
  }

  restore(): void {
    if (!this.#minimized) return
    this.#minimized = false
    this.#change({ visible: true, pageVisible: true })
    if (appPlatform === 'win32') this.takeKeyboard()
    else this.focus()
    this.#emitLater('restore')
  }

  /** What a sleep can do to a transparent window on Windows, until it is shown anew. */
  blacken(): void {
    if (this.#view().background !== 'transparent') return
    this.#black = true
    this.setBackgroundColor('#000')
  }

  /** Asks the window to close, which a listener may refuse. */
  close(): void {
    if (this.#destroyed) return
    let refused = false
    this.emit('close', { preventDefault: () => (refused = true) })
    if (!refused) this.destroy()
  }

  destroy(): void {
    if (this.#destroyed) return
    this.#destroyed = true
    all.delete(this.id)
    protectedWindows.delete(this.id)
    changeSurface(this.id, { visible: false })
    focus.leave(this.id)
    removeSurface(this.id)
    this.webContents.destroy()
    this.emit('closed')
    announce('closed', this)
  }

  setBounds(bounds: Partial<Rect>): void {
    const { bounds: before, scaleFactor: scaleBefore } = this.#view()
    const wanted = wholeRect({ ...before, ...bounds })
    const { scaleFactor } = displayMatching(wanted)
    const after = appPlatform === 'win32' ? placedByWindows(wanted, scaleBefore, scaleFactor) : wanted
    this.#change({ bounds: after, scaleFactor })
    if (after.width !== before.width || after.height !== before.height) this.#emitLater('resize')
    if (after.x !== before.x || after.y !== before.y) this.#emitLater('move')
  }

  setSize(width: number, height: number): void {
    this.setBounds({ width, height })
  }

  setPosition(x: number, y: number): void {
    this.setBounds({ x, y })
  }

  center(): void {
    const { width, height } = this.getBounds()
    const area = displayMatching(this.getBounds()).bounds
    this.setPosition(area.x + (area.width - width) / 2, area.y + (area.height - height) / 2)
  }

  setAlwaysOnTop(onTop: boolean, level: string = 'floating'): void {
    const before = this.isAlwaysOnTop()
    this.#level = onTop ? (level as Level) : 'normal'
    this.moveTop()
    if (onTop !== before) this.emit('always-on-top-changed', {}, onTop)
  }

  setIgnoreMouseEvents(ignore: boolean, options?: { forward?: boolean }): void {
    this.#change({ clickThrough: ignore, forwardsMoves: ignore && options?.forward === true })
  }

  setContentProtection(enable: boolean): void {
    if (enable) protectedWindows.add(this.id)
    else protectedWindows.delete(this.id)
  }

  setOpacity = (opacity: number) => this.#change({ opacity: Math.min(Math.max(opacity, 0), 1) })
  setFocusable = (focusable: boolean) => this.#change({ focusable })
  setMovable = (movable: boolean) => this.#change({ movable })
  setHasShadow = (shadow: boolean) => this.#change({ shadow })
  setBackgroundColor = (background: string) => this.#change({ background })
  setWindowButtonPosition = (buttonsAt: { x: number; y: number } | null) => this.#change({ buttonsAt })
  setResizable = (resizable: boolean) => {
    this.#resizable = resizable
  }
  setWindowButtonVisibility = (visible: boolean) => this.#change({ frame: visible ? 'buttons' : 'none' })
  setTitle = (title: string) => {
    this.#title = title
    this.#change({ title })
  }

  /** The desktop has one workspace, no taskbar buttons, and its shadows follow their window by themselves. */
  setVisibleOnAllWorkspaces(_visible: boolean, _options?: unknown): void {}
  setSkipTaskbar(_skip: boolean): void {}
  setVibrancy(_type: string | null): void {}
  invalidateShadow(): void {}

  /** The person pressed somewhere in it. */
  pressed(): void {
    if (this.isFocusable()) this.moveTop()
  }

  dragged(x: number, y: number, ended: boolean): void {
    this.setPosition(x, y)
    if (ended) this.#emitLater('moved')
  }

  #view(): SurfaceView {
    const view = surface(this.id)
    if (!view) throw new TypeError('Object has been destroyed')
    return view
  }

  #change(change: Partial<SurfaceView>): void {
    this.#view()
    changeSurface(this.id, change)
  }

  /** The system tells of a window's change after the call that caused it. */
  #emitLater(event: string): void {
    setImmediate(() => this.#destroyed || this.emit(event))
  }
}

/** A window that comes to a display of another scale is first sized by the one it left. */
function placedByWindows(wanted: Rect, scaleBefore: number, scaleFactor: number): Rect {
  const by = scaleBefore / scaleFactor
  return inWholePixels({ ...wanted, width: wanted.width * by, height: wanted.height * by }, scaleFactor)
}

/** macOS gives the keyboard to the active app and to panels, Windows to whom the person pressed last. */
function mayTakeKeyboard(window: BrowserWindow): boolean {
  if (appPlatform === 'win32') return !lastPressed()?.sample
  return surface(window.id)?.panel || focus.appIsActive()
}

/** Who wants to know of windows that come and go: the app object. */
export const windowEvents = new EventEmitter<{ window: [BrowserWindow]; closed: [BrowserWindow] }>()

function announce(event: 'window' | 'closed', window: BrowserWindow): void {
  windowEvents.emit(event, window)
}

focus.on('changed', (now, before) => {
  all.get(before ?? -1)?.emit('blur')
  all.get(now ?? -1)?.emit('focus')
})

/** The system brings a person's windows back from a display that is gone or became smaller. */
function bringBack(): void {
  for (const window of all.values()) {
    if (window.isMovable()) window.setBounds(broughtInto(screen.getDisplayMatching(window.getBounds()).workArea, window.getBounds()))
  }
}
screen.on('display-removed', bringBack)
screen.on('display-metrics-changed', bringBack)

desktop.on('pressed', ({ id }) => all.get(id)?.pressed())
desktop.on('moved', ({ id, x, y, ended }) => all.get(id)?.dragged(x, y, ended))

desktop.on('windowButton', ({ id, button }) => {
  const window = all.get(id)
  if (button === 'close') window?.close()
  else window?.minimize()
})
