import { memo, useState } from 'react'
import { Keycap } from '../../shared/controls'
import { keySegments } from './key-segments'

/** A text with the keys that it names drawn as keys. While it grows, what stands there already stays selected. */
export function WithKeys({ text }: { text: string }) {
  const [parts, setParts] = useState([text])
  const shown = parts.join('')
  if (text !== shown) setParts(text.startsWith(shown) ? [...parts, text.slice(shown.length)] : [text])
  return parts.map((part, index) => <Part key={index} text={part} />)
}

const Part = memo(function Part({ text }: { text: string }) {
  return keySegments(text).map(({ kind, text: part }, index) => (kind === 'key' ? <Keycap key={index}>{part}</Keycap> : part))
})
