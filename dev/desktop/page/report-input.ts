import type { InputMessage, Modifiers } from '../computer/page-messages'
import { sendLine } from './core-line'

const tell = (message: InputMessage) => sendLine(message)

let isPlaying = false

/** Whatever events `work` makes count as the keyboard's and the pointer's own. */
export function asReal(work: () => void): void {
  isPlaying = true
  try {
    work()
  } finally {
    isPlaying = false
  }
}

/** Tells the core what the keyboard and the pointer do in this page, before the page itself hears of it. */
export function reportInput(pointerAt: (x: number, y: number) => void): void {
  for (const type of ['move', 'down', 'up'] as const) {
    hear(`mouse${type}`, (event) => {
      const { pageX, pageY, clientX, clientY, button, detail: clicks } = event
      // The desktop itself may be scrolled, and its windows lie where its page has them.
      const [x, y] = parent === window ? [pageX, pageY] : [clientX, clientY]
      pointerAt(x, y)
      tell({ kind: 'pointer', type, x, y, button, clicks, ...modifiersOf(event) })
    })
    if (type === 'move') continue
    hear(`key${type}`, (event) => {
      const { code, key, repeat } = event
      tell({ kind: 'key', type, code, key, repeat, ...modifiersOf(event) })
    })
  }
  hear('wheel', (event) => {
    const { clientX: x, clientY: y, deltaX, deltaY } = event
    tell({ kind: 'wheel', x, y, deltaX, deltaY, ...modifiersOf(event) })
  })
  // Added anew for each key, and so last of all listeners: a page that uses such a key itself has had it by then.
  hear('keydown', () => addEventListener('keydown', keepFromBrowser, { once: true }))
}

export function modifiersOf(event: MouseEvent | KeyboardEvent): Modifiers {
  return { alt: event.altKey, ctrl: event.ctrlKey, meta: event.metaKey, shift: event.shiftKey }
}

function hear<Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void): void {
  addEventListener(type, (event) => (event.isTrusted || isPlaying) && listener(event), { capture: true, passive: true })
}

function keepFromBrowser(event: KeyboardEvent): void {
  if (isBrowserKey(event)) event.preventDefault()
}

/** Keys with which the browser would open a window, reload or close, which no app on this desktop expects. */
function isBrowserKey(event: KeyboardEvent): boolean {
  const edits = /^([abcvxyz]|Backspace|Delete|Insert|Enter|Home|End|Arrow.*)$/i.test(event.key)
  const goesBack = event.altKey && !event.ctrlKey && /^(Arrow(Left|Right)|Home|F4)$/.test(event.key)
  return /^F\d+$/.test(event.key) || ((event.ctrlKey || event.metaKey) && !edits) || goesBack
}
