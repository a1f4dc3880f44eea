import { ClientMessageSchema, type ClientMessage, type ImageHeader } from '@tovrane/protocol'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Rect } from '../../shared/geometry'
import type { Capture, EncodedImage, Screens } from '../capture'
import { AskSender, type AskSenderPorts } from './ask-sender'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const image = { getSize: () => ({ width: 2880, height: 1800 }), isEmpty: () => false, crop: () => image, toBitmap: () => Buffer.alloc(0) }
const capture: Capture = {
  display: { id: '2', bounds: { x: 1000, y: 0, width: 1440, height: 900 }, scaleFactor: 2, isPrimary: false },
  image,
  capturedAt: 0,
}
const beside: Capture = { ...capture, display: { ...capture.display, id: '1', bounds: { x: 0, y: 0, width: 1000, height: 900 } } }
const circled = { x: 1100, y: 100, width: 200, height: 100 }
const ENCODE_MS = 100

/** Whatever `after` says comes after so many milliseconds. */
const after = <T>(ms: number, value: T) => new Promise<T>((resolve) => setTimeout(() => resolve(value), ms))

function encoded(id: string, kind: 'full' | 'crop'): Promise<EncodedImage> {
  const header: ImageHeader = { id, displayId: '2', width: 1440, height: 900, kind }
  return after(ENCODE_MS, { header, jpeg: new Uint8Array() })
}

function sender(changes: Partial<AskSenderPorts> = {}, captureMs = 10, screens: Screens = [capture]) {
  const wire: string[] = []
  const asks: Extract<ClientMessage, { type: 'ask' }>[] = []
  const log: string[] = []
  const ports: AskSenderPorts = {
    waitCapture: (_turnId, timeoutMs) => (captureMs > timeoutMs ? after(timeoutMs, null) : after(captureMs, screens)),
    captureNow: () => after(captureMs, screens),
    encodeFull: (_capture, id) => encoded(id, 'full'),
    encodeCrop: (_capture, _rect, _full, id) => encoded(id, 'crop'),
    sendImage: ({ id }) => wire.push(id) > 0,
    send(message) {
      if (message.type === 'ask') asks.push(message)
      return wire.push(message.type) > 0
    },
    context: async () => ({ appName: 'Ledger', windowTitle: 'Invoices' }),
    uiLang: () => 'en',
    questions: {
      tell: ({ turnId, stage }) => void wire.push(`${stage} ${turnId}`),
      end: (turnId) => void wire.push(`not sent ${turnId}`),
    },
    log: (line) => void log.push(line),
    ...changes,
  }
  return { asks, log, wire, sender: new AskSender(ports) }
}

const wait = (ms = 5000) => vi.advanceTimersByTimeAsync(ms)

test.each([
  ['the words come first', 800, 100],
  ['the screenshot comes first', 10, 3000],
])('a spoken question goes once, with its images before it, when %s', async (_name, captureMs, finalMs) => {
  const { asks, log, sender: asker, wire } = sender({ board: () => ({ boardId: 'b1', pointed: ['Total'] }) }, captureMs)
  asker.release(7, circled, [{ x: 1, y: 1 }])
  asker.release(7, null)
  await wait(finalMs)
  asker.final(7, 'What is this?', 'en')
  asker.final(7, 'No, this', 'en')
  await wait()
  expect(wire).toEqual(['t7-full', 't7-crop', 'asking 7', 'ask', 'sent 7'])
  const ref = { displayId: '2', width: 1440, height: 900 }
  expect(asks).toEqual([
    {
      type: 'ask',
      turnId: 7,
      text: 'What is this?',
      lang: 'en',
      mode: 'auto',
      images: [{ id: 't7-full', ...ref }, { id: 't7-crop', ...ref }],
      context: { appName: 'Ledger', windowTitle: 'Invoices', uiLang: 'en' },
      board: { boardId: 'b1', pointed: ['Total'] },
    },
  ])
  expect(log).toEqual(['[ask] turn 7: sent with 2 images'])
})

test.each<[string, Rect | null, string]>([
  ['the display that it was asked on', null, '1'],
  ['what was circled on another one', circled, '2'],
  ['what was circled there, by a hand that slipped', { ...circled, x: 990 }, '2'],
])('a question is about %s', async (_what, scribble, displayId) => {
  const encodeFull = vi.fn(broken)
  const { sender: asker } = sender({ encodeFull }, 10, [beside, capture])
  asker.release(7, scribble)
  await wait()
  expect(encodeFull).toHaveBeenCalledWith(expect.objectContaining({ display: expect.objectContaining({ id: displayId }) }), 't7-full')
})

const broken = () => Promise.reject(new Error('secret'))
test.each<[string, Partial<AskSenderPorts>, number, string[], string[]]>([
  ['1.6 s late', {}, 1600, [], ['no screenshot']],
  ['1.2 s late', {}, 1200, ['t7-full', 't7-crop'], []],
  ['failed', { waitCapture: broken }, 0, [], ['no screenshot']],
  ['not to be encoded', { encodeFull: broken }, 0, [], ['screenshot failed']],
  ['without its crop', { encodeCrop: broken }, 0, ['t7-full'], ['crop failed']],
])('a question whose screenshot is %s still goes', async (_name, changes, captureMs, images, lines) => {
  const { log, sender: asker, wire } = sender(changes, captureMs)
  asker.release(7, circled)
  asker.final(7, 'What is this?', 'en')
  await wait()
  expect(wire).toEqual([...images, 'asking 7', 'ask', 'sent 7'])
  expect(log).toEqual([...lines, `sent with ${images.length} images`].map((line) => `[ask] turn 7: ${line}`))
})

test('nothing of a turn goes after its end, whatever it was waiting for', async () => {
  // The screenshot, its encoding, the crop's, the words.
  for (const [ms, gone] of [[5, []], [60, []], [160, ['t7-full']], [300, ['t7-full', 't7-crop']]] as const) {
    const { sender: asker, wire } = sender()
    asker.release(7, circled)
    await wait(ms)
    asker.drop(7)
    asker.final(7, 'What is this?', 'en')
    await wait()
    expect(wire).toEqual(gone)
  }
  let known: (window: { appName: string; windowTitle: string }) => void = () => {}
  const { sender: asker, wire } = sender({ context: () => new Promise((resolve) => (known = resolve)) })
  asker.askText(7, 'What is this?', 'en')
  await wait()
  asker.drop(7)
  known({ appName: '', windowTitle: '' })
  await wait()
  expect(wire).toEqual(['leaving 7', 't7-full'])
})

test('without a connection the listeners hear of the question, and nothing more is encoded', async () => {
  const encodeCrop = vi.fn(broken)
  const { log, sender: asker, wire } = sender({ sendImage: () => false, send: () => false, encodeCrop })
  asker.release(7, circled)
  asker.final(7, 'What is this?', 'en')
  await wait()
  expect(wire).toEqual(['asking 7', 'not sent 7'])
  expect(log).toEqual(['[ask] turn 7: not sent'])
  expect(encodeCrop).not.toHaveBeenCalled()
})

test('a typed question fits the protocol, whatever its texts hold and whatever fails', async () => {
  const appName = `${'a'.repeat(199)}😀`
  const { asks, sender: asker } = sender({ context: async () => ({ appName, windowTitle: '😀'.repeat(200) }), board: () => { throw new Error('secret') } })
  asker.askText(7, `${'a'.repeat(1999)}😀`, 'en')
  await wait()
  expect(asks.map((ask) => ClientMessageSchema.parse(ask))).toEqual(asks)
  expect(asks[0]).toMatchObject({ text: 'a'.repeat(1999), context: { appName: 'a'.repeat(199), windowTitle: '😀'.repeat(150) } })
  expect(asks[0]).not.toHaveProperty('board')
  expect(asks[0]).not.toHaveProperty('practice')
})
