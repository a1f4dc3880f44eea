import type { DisplayInfo } from '@tovrane/protocol'
import { centerOf, isInRect, type Point, type Rect } from '../../shared/geometry'
import { sameBounds } from '../windows'
import { windowAtPoint, type OpenWindow, type OpenWindowsRead } from './open-windows'

/** What a drawing follows: the window under it, an app that is marked outside its windows, or the bare desktop. */
type BindingAnchor =
  | { readonly kind: 'window'; readonly window: OpenWindow }
  | { readonly kind: 'app'; readonly pid: number }
  | { readonly kind: 'desktop' }

export interface BindingView {
  readonly visible: boolean
  /** How far the window has moved since the drawing was made for it. */
  readonly offset: Point
}

interface BindingOptions {
  /** Takes the topmost window at the target also when it floats: a screenshot shows it there. */
  topmost?: boolean
}

/**
 * Ties a drawing over another app to what it was made for. That is decided at the first read of the open windows; each
 * later one says whether the drawing may show now and how far it has to move.
 */
export class WindowBinding {
  #anchor: BindingAnchor | null = null
  #view: BindingView = { visible: true, offset: { x: 0, y: 0 } }
  /** Where the window was at the read before; null when that is too long ago to tell whether it moves. */
  #lastBounds: Rect | null = null
  #isLost = false

  constructor(
    private readonly target: Rect,
    /** The only one that the drawing can show on; null when it can follow its window to another one. */
    private readonly display: DisplayInfo | null,
    private readonly options: BindingOptions = {},
  ) {}

  get view(): BindingView {
    return this.#view
  }

  /** Null until a read has decided it. */
  get anchorKind(): BindingAnchor['kind'] | null {
    return this.#anchor?.kind ?? null
  }

  /** The window has gone, or has come to rest in another size: nobody can tell where the target is. */
  get isLost(): boolean {
    return this.#isLost
  }

  /**
   * Whether the person's keys can go to it. A system's dialog has them while it floats above the app in front; what the
   * system does not list, such as its search, may lie anywhere.
   */
  isInFront({ windows, front }: OpenWindowsRead): boolean {
    if (!front || front.own || this.#anchor?.kind !== 'window') return true
    const { id, pid } = this.#anchor.window
    const above = windows.slice(0, windows.findIndex((window) => window.id === id))
    return pid === front.pid || !above.some((window) => window.id === front.id)
  }

  /** Whether a wheel that turns there may scroll it. */
  isReachedAt(point: Point, read: OpenWindowsRead | null): boolean {
    const under = windowAtPoint(read, point)
    return this.#anchor?.kind !== 'window' || under === null || (under !== 'none' && under.id === this.#anchor.window.id)
  }

  /** Answers the new view, or null when the drawing stays as it is. */
  update(read: OpenWindowsRead | null): BindingView | null {
    if (!read) return null
    if (!this.#anchor) {
      this.#anchor = this.#findAnchor(read)
      if (this.#anchor.kind === 'window') this.#lastBounds = this.#anchor.window.bounds
      return null
    }
    const next = this.#viewIn(read, this.#anchor)
    const { visible, offset } = this.#view
    if (next.visible === visible && next.offset.x === offset.x && next.offset.y === offset.y) return null
    this.#view = next
    return next
  }

  /** Reads begin again after a while in which the window could go anywhere. */
  resume(): void {
    this.#lastBounds = null
  }

  #findAnchor(read: OpenWindowsRead): BindingAnchor {
    const windows = ordinaryWindows(read)
    const under = this.options.topmost ? read.windows.filter(({ own }) => !own) : windows
    const window = under.find(({ bounds }) => isInRect(centerOf(this.target), bounds))
    if (window) return { kind: 'window', window }
    const pid = activePid(read) ?? windows[0]?.pid
    return windows.length === 0 || pid === undefined ? { kind: 'desktop' } : { kind: 'app', pid }
  }

  #viewIn(read: OpenWindowsRead, anchor: BindingAnchor): BindingView {
    const { offset } = this.#view
    if (anchor.kind === 'window') return this.#viewOfWindow(read, anchor.window)
    const windows = ordinaryWindows(read)
    if (anchor.kind === 'desktop') return { visible: windows.length === 0, offset }
    const active = activePid(read)
    // This app being in front tells nothing of the person's.
    if (active === null && windows.length > 0) return this.#view
    return { visible: active === anchor.pid && windows.length > 0, offset }
  }

  #viewOfWindow(read: OpenWindowsRead, anchor: OpenWindow): BindingView {
    const { offset: former } = this.#view
    const now = read.windows.find(({ id, pid, own }) => !own && id === anchor.id && pid === anchor.pid)
    this.#isLost = !now
    if (!now) return { visible: false, offset: former }
    const { bounds } = now
    const last = this.#lastBounds ?? bounds
    this.#lastBounds = bounds

    if (!sameBounds(bounds, last)) return { visible: false, offset: former }
    this.#isLost = !sameBounds({ ...anchor.bounds, x: bounds.x, y: bounds.y }, bounds)
    const isOnDisplay = !this.display || isInRect(centerOf(bounds), this.display.bounds)
    if (this.#isLost || !isOnDisplay) return { visible: false, offset: former }
    const offset = { x: bounds.x - anchor.bounds.x, y: bounds.y - anchor.bounds.y }
    return { visible: !this.#isCovered(read, now, offset), offset }
  }

  #isCovered(read: OpenWindowsRead, window: OpenWindow, offset: Point): boolean {
    const { x, y } = centerOf(this.target)
    const center = { x: x + offset.x, y: y + offset.y }
    const above = read.windows.slice(0, read.windows.indexOf(window))
    const ordinary = new Set(ordinaryWindows(read))
    return above.some((other) => ordinary.has(other) && isInRect(center, other.bounds))
  }
}

/** The person's windows without what floats above the front one, such as a call's controls or a screenshot tool. */
function ordinaryWindows({ windows, front }: OpenWindowsRead): OpenWindow[] {
  const frontAt = windows.findIndex(({ id }) => id === front?.id)
  return windows.filter(({ own, pid }, at) => !own && !(at < frontAt && pid !== front?.pid))
}

/** The process of the app that the person is in; null when that is this one. */
function activePid(read: OpenWindowsRead): number | null {
  if (read.front) return read.front.own ? null : read.front.pid
  return ordinaryWindows(read)[0]?.pid ?? null
}
