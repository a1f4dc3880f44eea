import { expect, test } from 'vitest'
import { z } from 'zod'
import { parseBoardElement, readBoardElement } from './board'
import { ClientMessageSchema } from './client'
import { decodeAudioFrame, encodeAudioFrame, encodeImageFrame } from './frames'
import { randomFrom } from './random.fixture'
import { boardElements } from './samples/board-elements'
import { clientMessages } from './samples/client-messages'
import { anImage } from './samples/images'
import { serverMessages } from './samples/server-messages'
import { readServerMessage } from './server'

/** Another one each time; a failure names it, and FUZZ_SEED brings its run back. */
const seed = Number(process.env.FUZZ_SEED ?? Date.now() % 1e9)

const random = randomFrom(seed)
const pick = <T>(items: readonly T[]) => items[random(items.length)] as T

const oddities: unknown[] = [
  [null, true, false, 0, -1, 0.5, 7, 1e21, 1e308, 4294967296],
  ['', ' ', '7', ' 3 ', '1e999', 'x', 'ru', 'done', '__proto__', '2026-01-01T00:00Z'],
  ['\ud83d', '😀'.repeat(3000), 'я'.repeat(100)],
  [[], [[]], [null], [1, 2], [[1, 2], [3, 4]], Array(30).fill('x')],
  [{}, { at: 3 }, { type: 'text' }, { kind: 'click' }, { length: { toString: 1, valueOf: 1 } }],
  [JSON.parse('{"__proto__":{"type":"step"},"length":4}')],
].flat()
const strangeNames = ['__proto__', 'constructor', 'toString', 'length', 'type', 'kind', 'text', 'items']

/** Reads a value, holds what it read to reading the same again, and says whether there was anything. */
type Check = (value: unknown) => boolean

const readers: [samples: object, check: Check][] = [
  [
    serverMessages,
    (value) => {
      const read = readServerMessage(value)
      if (read.outcome === 'ok') holdSame(readServerMessage(read.message), read)
      return read.outcome === 'ok'
    },
  ],
  [
    boardElements,
    (value) => {
      const element = readBoardElement(value)
      holdSame(parseBoardElement(value).element, element)
      if (element) holdSame(readBoardElement(element), element)
      return element !== null
    },
  ],
  [clientMessages, (value) => ClientMessageSchema.safeParse(value).success],
]
const good = readers.map(([samples, check]) => ({
  check,
  texts: Object.values(samples).map((sample) => JSON.stringify(sample)),
}))

/** A good value with a few of its members replaced, added, taken away or swapped for parts of others. */
function mutantOf(texts: readonly string[]): unknown {
  const value: unknown = JSON.parse(pick(texts))
  for (let changes = 1 + random(3); changes > 0; changes--) {
    let place = value
    for (let depth = random(5); depth > 0; depth--) {
      const inner = Object.values(place as object).filter((member) => typeof member === 'object' && member !== null)
      if (inner.length === 0) break
      place = pick(inner)
    }
    const name = random(8) === 0 ? pick(strangeNames) : pick(Object.keys(place as object))
    // In JSON a list has no member but its items.
    if (name === undefined || (Array.isArray(place) && strangeNames.includes(name))) continue
    if (random(6) === 0) Reflect.deleteProperty(place as object, name)
    else {
      const replacement = random(6) === 0 ? JSON.parse(pick(texts)) : structuredClone(pick(oddities))
      // Defined, not assigned, so that "__proto__" becomes a member, as it does when JSON is decoded.
      Object.defineProperty(place, name, { value: replacement, enumerable: true, configurable: true, writable: true })
    }
  }
  return value
}

test('50,000 broken messages and frames: nothing throws, and what reads reads the same again', () => {
  const outcomes = { read: 0, refused: 0 }
  const count = (read: boolean) => outcomes[read ? 'read' : 'refused']++
  let value: unknown
  try {
    for (let run = 0; run < 42_000; run++) {
      const { check, texts } = pick(good)
      value = mutantOf(texts)
      count(check(value))
    }
    for (let run = 0; run < 8_000; run++) {
      const bytes = Uint8Array.from({ length: random(12) }, () => random(random(2) === 0 ? 4 : 256))
      value = [...bytes]
      const frame = expectedFailure(() => decodeAudioFrame(bytes), SyntaxError)
      count(frame !== null)
      if (frame) holdSame(encodeAudioFrame(frame.kind, frame.turnId, frame.payload), bytes)
      value = {
        ...anImage,
        kind: 'crop',
        origin: { x: pick(oddities), y: 0 },
        scale: random(99),
        [pick(strangeNames)]: pick(oddities),
      }
      expectedFailure(() => encodeImageFrame(value, bytes), z.ZodError)
    }
  } catch (error) {
    throw new Error(`FUZZ_SEED=${seed} with ${JSON.stringify(value)}`, { cause: error })
  }
  // Mutants that are all refused, or all read, would test nothing.
  expect(Math.min(outcomes.read, outcomes.refused)).toBeGreaterThan(5_000)
})

/** `expect` costs more than the reading itself, fifty thousand times over. */
function holdSame(again: unknown, first: unknown) {
  if (JSON.stringify(again) !== JSON.stringify(first)) throw new Error(`read again: ${JSON.stringify(again)}`)
}

function expectedFailure<T>(attempt: () => T, kind: typeof SyntaxError | typeof z.ZodError): T | null {
  try {
    return attempt()
  } catch (error) {
    if (error instanceof kind) return null
    throw error
  }
}
