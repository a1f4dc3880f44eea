/**
 * The agent's hands in a browser that cannot be steered from outside: they press by events, and type by what a field
 * offers for it. A list that the browser itself opens, and its clipboard, stay out of their reach.
 */
import type { PlayedInput, PlayedMouse } from '../computer/page-messages'
import { moveTo } from './forwarded-moves'
import { playKey } from './play-keys'
import { asReal } from './report-input'

type Place = { x: number; y: number }

const BUTTONS = { left: 0, middle: 1, right: 2 }
const FOCUSABLE = 'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable=true]'

let pressedOn: Element | null = null

/** The pointer is at `place` on this page. */
export function playInput(input: PlayedInput, place: Place): void {
  asReal(() => ('x' in input ? playMouse(input, place) : playKey(input, modifiersIn(input.modifiers))))
}

function modifiersIn(bits = 0) {
  return { altKey: (bits & 1) !== 0, ctrlKey: (bits & 2) !== 0, metaKey: (bits & 4) !== 0, shiftKey: (bits & 8) !== 0 }
}

function playMouse(input: PlayedMouse, { x, y }: Place): void {
  const { type, buttons, clickCount: detail = 0 } = input
  const button = BUTTONS[input.button ?? 'left']
  const event = { ...modifiersIn(input.modifiers), buttons, button, detail, screenX: input.x, screenY: input.y }
  if (type === 'mouseMoved') {
    moveTo(x, y, event)
    if (pressedOn && buttons === 1) putCaret(x, y, true)
    return
  }
  const under = document.elementFromPoint(x, y) ?? document.documentElement
  // What is switched off takes no press.
  const target = under.closest(':disabled')?.parentElement ?? under
  const details = { ...event, clientX: x, clientY: y, bubbles: true, cancelable: true, composed: true }
  if (type === 'mouseWheel') {
    const { deltaX = 0, deltaY = 0 } = input
    if (target.dispatchEvent(new WheelEvent('wheel', { ...details, deltaX, deltaY }))) scroll(target, deltaX, deltaY)
    return
  }
  const way = type === 'mousePressed' ? 'down' : 'up'
  target.dispatchEvent(new PointerEvent(`pointer${way}`, { ...details, pointerType: 'mouse', pointerId: 1, isPrimary: true }))
  const goesOn = target.dispatchEvent(new MouseEvent(`mouse${way}`, details))
  if (way === 'down') {
    pressedOn = target
    if (goesOn) takeFocus(target, x, y, detail, event.shiftKey)
    if (button === 2) target.dispatchEvent(new MouseEvent('contextmenu', details))
    return
  }
  let clicked = pressedOn
  while (clicked && !clicked.contains(target)) clicked = clicked.parentElement
  pressedOn = null
  clicked?.dispatchEvent(new MouseEvent(button === 0 ? 'click' : 'auxclick', details))
  if (button === 0 && detail === 2) clicked?.dispatchEvent(new MouseEvent('dblclick', details))
}

function takeFocus(target: Element, x: number, y: number, clicks: number, extend: boolean): void {
  const taker = target.closest<HTMLElement>(FOCUSABLE)
  if (!taker && document.activeElement instanceof HTMLElement) document.activeElement.blur()
  window.focus()
  taker?.focus({ preventScroll: true })
  // It works on what is selected.
  if (taker instanceof HTMLButtonElement) return
  putCaret(x, y, extend)
  if (clicks < 2) return
  const unit = clicks === 2 ? 'word' : 'lineboundary'
  getSelection()?.modify('move', 'backward', unit)
  getSelection()?.modify('extend', 'forward', unit)
}

function putCaret(x: number, y: number, extend: boolean): void {
  const position = document.caretPositionFromPoint(x, y)
  const selection = getSelection()
  if (!position || !selection) return
  const { offsetNode: node, offset } = position
  if (!(node instanceof HTMLInputElement || node instanceof HTMLTextAreaElement)) {
    if (extend && selection.anchorNode) selection.extend(node, offset)
    else selection.collapse(node, offset)
    return
  }
  const { selectionStart: start } = node
  // A field for an address or a number tells nothing of its caret.
  if (start === null) selection.modify('move', 'forward', 'lineboundary')
  else node.setSelectionRange(extend ? Math.min(start, offset) : offset, extend ? Math.max(start, offset) : offset)
}

function scroll(from: Element, left: number, top: number): void {
  for (let at: Element | null = from; at; at = at.parentElement) {
    const before = [at.scrollLeft, at.scrollTop]
    at.scrollBy({ left, top, behavior: 'instant' })
    if (at.scrollLeft !== before[0] || at.scrollTop !== before[1]) return
  }
}
