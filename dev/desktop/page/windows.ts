import { TITLE_BAR, type PlayedInput, type Pose, type Rect, type SurfaceView } from '../computer/page-messages'
import { noticeLostKeyboard, tellCore } from './core'
import { toPage } from './displays'
import { make } from './elements'
import type { FrameOrder, FrameReport } from './frame-messages'
import { keepKeyboard } from './menus'
import { playInput } from './play-input'

interface Shown {
  view: SurfaceView
  element: HTMLElement
  frame: HTMLIFrameElement
  bar: HTMLElement
  title: HTMLElement
  line: MessagePort | null
  scheme: string
  /** The pointer was last seen over it. */
  pointerIn: boolean
}

const shown = new Map<number, Shown>()
let pose: Pose = { kind: 'all' }
/** The window that has the keyboard: it was given it last, or has told so since. */
let keyboardIn: Shown | null = null

export function showWindow(view: SurfaceView): void {
  const window = shown.get(view.id) ?? create(view)
  const before = window.view
  window.view = view
  if (before.load !== view.load) {
    window.line = null
    window.scheme = 'normal'
    window.frame.src = view.url
  }
  place(window)
  order(window, { kind: 'state', focusable: view.focusable, visible: view.pageVisible })
  if (!view.visible) leave(window)
}

export function removeWindow(id: number): void {
  shown.get(id)?.element.remove()
  shown.delete(id)
}

export function removeAllWindows(): void {
  for (const id of shown.keys()) removeWindow(id)
}

export function focusWindow(id: number | null): void {
  const window = id === null ? undefined : shown.get(id)
  // After a click into another frame the browser still names the last one that a script focused, and would not focus it again.
  if (keyboardIn !== window && document.activeElement instanceof HTMLElement) document.activeElement.blur()
  window?.frame.focus()
  if (window) order(window, { kind: 'given' })
  keyboardIn = window ?? null
}

/** For a picture: some windows are not to be seen, though they stay where they are and keep taking the pointer. */
export function takePose(next: Pose): void {
  pose = next
  document.documentElement.classList.toggle('bare', next.kind === 'alone')
  placeWindows()
}

export function placeWindows(): void {
  for (const window of shown.values()) place(window)
}

/** Tells the windows under the pointer that would not learn of it by themselves. */
export function forwardPointer({ x, y }: { x: number; y: number }): void {
  for (const window of shown.values()) {
    const { view } = window
    const { bounds } = view
    const inside = view.visible && x >= bounds.x && y >= bounds.y && x < bounds.x + bounds.width && y < bounds.y + bounds.height
    if (!inside) leave(window)
    else if (view.clickThrough && view.forwardsMoves) {
      window.pointerIn = true
      order(window, { kind: 'forwardedMove', x: x - bounds.x, y: y - bounds.y - barOf(view) })
    } else if (!view.clickThrough) window.pointerIn = true
  }
}

/** The window that a button went down in; it has the pointer until the button is up. */
let pressedIn: Shown | null = null

/** Presses and types in the window that a real pointer or keyboard would reach, or on the desktop itself. */
export function playOnDesktop(call: number, input: PlayedInput): void {
  const isMouse = 'x' in input
  const under = isMouse && document.elementFromPoint(input.x - scrollX, input.y - scrollY)
  const window = isMouse ? (pressedIn ?? [...shown.values()].find(({ frame }) => frame === under)) : [...shown.values()].find(({ view }) => view.front && view.visible)
  if (isMouse && input.type === 'mousePressed') pressedIn = window ?? null
  if (isMouse && input.type === 'mouseReleased') pressedIn = null
  const { x, y } = isMouse ? input : { x: 0, y: 0 }
  if (window?.line) {
    const corner = toPage(window.view.bounds)
    order(window, { kind: 'play', call, input, x: x - corner.x, y: y - corner.y - barOf(window.view) })
    return
  }
  playInput(input, { x: x - scrollX, y: y - scrollY })
  tellCore({ kind: 'answer', call, value: 0 })
}

function create(view: SurfaceView): Shown {
  const frame = make('iframe', '')
  frame.name = view.sample ? view.name : `w${view.id}`
  frame.allow = "microphone; camera; autoplay; clipboard-read; clipboard-write; fullscreen; focus-without-user-activation 'none'"
  const title = make('span', 'title')
  const bar = make('header', 'bar', button(view.id, 'close'), button(view.id, 'minimize'), make('i', 'zoom'), title)
  const corner = make('i', 'corner')
  const element = make('section', 'window', frame, bar, ...(view.sample ? [corner] : []))
  const window: Shown = { view: { ...view, load: 0 }, element, frame, bar, title, line: null, scheme: 'normal', pointerIn: false }
  dragBy(bar, window, ({ x, y }, dx, dy, ended) => tellCore({ kind: 'moved', id: view.id, x: x + dx, y: y + dy, ended }))
  dragBy(corner, window, ({ width, height }, dx, dy) => {
    tellCore({ kind: 'sized', id: view.id, width: Math.max(width + dx, 240), height: Math.max(height + dy, 160) })
  })
  frame.addEventListener('load', () => {
    // The empty page that every frame begins with.
    if (!frame.src) return
    frame.dataset.loaded = ''
    // While its page loads it has no keyboard.
    if (window.view.front) frame.focus()
  })
  // Moving an iframe in the document would load its page again: windows only ever change their z-index.
  document.body.append(element)
  shown.set(view.id, window)
  return window
}

function button(id: number, name: 'close' | 'minimize'): HTMLElement {
  const element = make('button', name)
  element.ariaLabel = name === 'close' ? 'Close window' : 'Minimize window'
  element.tabIndex = -1
  element.addEventListener('click', () => tellCore({ kind: 'windowButton', id, button: name }))
  return element
}

function barOf({ frame }: SurfaceView): number {
  return frame === 'title' ? TITLE_BAR : 0
}

function place({ view, element, frame, bar, title, scheme }: Shown): void {
  const { x, y } = toPage(view.bounds)
  const { width, height } = view.bounds
  const hidden = (pose.kind === 'without' && pose.ids.includes(view.id)) || (pose.kind === 'alone' && pose.id !== view.id)
  element.className = `window ${view.frame} ${view.shadow ? 'shadow' : ''} ${view.background === 'transparent' ? 'clear' : 'solid'}`
  Object.assign(element.style, {
    left: `${x}px`,
    top: `${y}px`,
    width: `${width}px`,
    height: `${height}px`,
    zIndex: String(view.z),
    // A page that takes itself for visible has to go on drawing, which it does only while it is not hidden for good.
    opacity: String(hidden || !view.visible ? 0 : view.opacity),
    visibility: view.pageVisible ? 'visible' : 'hidden',
    pointerEvents: view.clickThrough || !view.visible ? 'none' : 'auto',
  })
  bar.style.inset = view.buttonsAt ? `${view.buttonsAt.y}px auto auto ${view.buttonsAt.x}px` : ''
  title.textContent = view.title
  bar.classList.toggle('front', view.front)
  if (view.sample) frame.dataset.sample = view.name
  else frame.dataset.page = view.name
  frame.title = view.title
  // The page inside sees its display's scale factor, while it stays as large on the desktop.
  const zoom = view.scaleFactor
  Object.assign(frame.style, {
    top: `${barOf(view) / zoom}px`,
    width: `${width}px`,
    height: `${Math.max(height - barOf(view), 0)}px`,
    zoom: String(zoom),
    transform: zoom === 1 ? '' : `scale(${1 / zoom})`,
    // Its own, not an inherited one: a frame and a page of different schemes have no transparency between them.
    colorScheme: scheme,
    background: view.background,
  })
}

/** `dragged` hears how far the pointer has gone since the press, and where the window was then. */
function dragBy(handle: HTMLElement, window: Shown, dragged: (from: Rect, dx: number, dy: number, ended: boolean) => void): void {
  keepKeyboard(handle)
  handle.addEventListener('pointerdown', (down) => {
    press(window)
    if (down.target instanceof HTMLButtonElement || !window.view.movable) return
    const from = window.view.bounds
    handle.setPointerCapture(down.pointerId)
    const move = (event: PointerEvent) => {
      dragged(from, event.clientX - down.clientX, event.clientY - down.clientY, event.type !== 'pointermove')
    }
    handle.addEventListener('pointermove', move)
    handle.addEventListener(
      'pointerup',
      (up) => {
        handle.removeEventListener('pointermove', move)
        move(up)
      },
      { once: true },
    )
  })
}

function press(window: Shown): void {
  tellCore({ kind: 'pressed', id: window.view.id })
  if (window.view.focusable) focusWindow(window.view.id)
}

function leave(window: Shown): void {
  if (!window.pointerIn) return
  window.pointerIn = false
  order(window, { kind: 'pointerLeft' })
}

function order(window: Shown, message: FrameOrder): void {
  window.line?.postMessage(message)
}

function hear(window: Shown, report: FrameReport): void {
  const { view, frame } = window
  if (report.kind === 'pointer') {
    forwardPointer({ x: view.bounds.x + report.x, y: view.bounds.y + barOf(view) + report.y })
    return
  }
  if (report.kind === 'focus') {
    keyboardIn = window
    return
  }
  if (report.kind === 'blur') {
    if (keyboardIn === window) keyboardIn = null
    noticeLostKeyboard()
    return
  }
  if (report.kind === 'played') {
    tellCore({ kind: 'answer', call: report.call, value: 0 })
    return
  }
  window.scheme = report.scheme
  frame.style.colorScheme = report.scheme
}

addEventListener('message', ({ data, source, ports }) => {
  const window = [...shown.values()].find(({ frame }) => frame.contentWindow === source)
  const [line] = ports
  if (data !== 'tovrane-window' || !window || !line) return
  window.line = line
  line.addEventListener('message', (event: MessageEvent<FrameReport>) => hear(window, event.data))
  line.start()
  order(window, { kind: 'state', focusable: window.view.focusable, visible: window.view.pageVisible })
})
