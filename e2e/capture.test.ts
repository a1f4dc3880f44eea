import { readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { TovraneApi } from '../src/bridge/api'
import { homeAsk } from '../src/shared/ask-messages'
import type { Rect } from '../src/shared/geometry'
import { startTovrane, type Tovrane } from './app'
import { askInComposer } from './ask'

const FIRST = { id: 1, bounds: { x: 0, y: 0, width: 1000, height: 700 }, scaleFactor: 1 }
const SECOND = { id: 2, bounds: { x: 1000, y: 0, width: 1640, height: 700 }, scaleFactor: 1 }

/** As Home's page asks. */
const ask = ({ home }: Tovrane, text: string) =>
  home.page.locator('body').evaluate((_body, [name, payload]) => {
    const { tovrane } = window as unknown as { tovrane: TovraneApi }
    return tovrane.invoke(name, payload)
  }, [homeAsk.name, { text }] as const)

/** What the person sees now. */
async function look({ desktop }: Tovrane): Promise<Buffer> {
  const path = join(tmpdir(), `look-${Math.random()}.png`)
  await desktop.screenshot(path)
  return readFileSync(path)
}

/** How far two pictures are from each other on the average, from 0 to 255. `part` is the second one's that counts. */
async function difference(a: Uint8Array | undefined, b: Uint8Array, { x, y, width, height }: Rect): Promise<number> {
  if (!a) throw new Error('no screenshot')
  const [left, top] = [Math.round(x), Math.round(y)]
  const part = await sharp(b).extract({ left, top, width: Math.round(width), height: Math.round(height) }).png().toBuffer()
  const [one, other] = await Promise.all(
    [a, part].map((picture) => sharp(picture).resize(320, 180, { fit: 'fill' }).removeAlpha().raw().toBuffer()),
  )
  if (!one || !other) throw new Error('no picture')
  return one.reduce((sum, value, index) => sum + Math.abs(value - (other[index] ?? 0)), 0) / one.length
}

/** Drags the sample window with the invoices there, roughly, and answers where it is then. */
async function dragInvoices({ page, mouse }: Tovrane, x: number, y: number): Promise<Rect> {
  const place = async () => {
    const box = await page.locator('[data-sample="list"]').boundingBox()
    if (!box) throw new Error('no window')
    return box
  }
  const from = await place()
  await mouse.move(from.x + from.width / 2, from.y - 10)
  await mouse.down()
  await mouse.move(x + from.width / 2, y - 10, { steps: 10 })
  await expect.poll(async () => (await place()).x).toBeGreaterThan(SECOND.bounds.x)
  await mouse.up()
  return place()
}

/** Asks until the question has its images: a busy machine can take longer for one than a question waits. */
async function askWithImages({ server }: Tovrane, count: number, ask: () => Promise<unknown>) {
  for (let tries = 0; tries < 6; tries++) {
    await ask()
    const question = await server.record.next('ask')
    if (question.images.length === count) return question
  }
  throw new Error(`no question had ${count} images`)
}

/** Holds the talk chord on the first display, and then moves the pointer round the place. */
async function circle({ desktop, keyboard, mouse }: Tovrane, { x, y, width, height }: Rect): Promise<void> {
  await mouse.move(500, 650)
  const picture = desktop.nextPicture()
  await keyboard.down('Control')
  await keyboard.down('Alt')
  await picture
  for (let angle = Math.PI; angle < 9.7; angle += 0.2) {
    await mouse.move(x + (width / 2) * (1 + Math.cos(angle)), y + (height / 2) * (1 + Math.sin(angle)))
    await sleep(40)
  }
  await keyboard.up('Alt')
  await keyboard.up('Control')
}

test('a question comes with the screen that the person looks at, and with what they circled on it', async () => {
  const app = await startTovrane({ person: true, settings: { voice: { uiLang: 'en' } } })
  const { desktop, home, keyboard, mouse, server } = app
  server.on('ask', () => {})
  await home.connection('Ready')
  await desktop.setDisplays([FIRST, SECOND])
  await keyboard.press('Escape')
  const invoices = await dragInvoices(app, 1500, 150)
  await mouse.move(2500, 650)
  const without = await look(app)

  await app.tap('Control+Alt+h')
  await expect.poll(() => home.state()).toMatchObject({ visible: true })
  expect((await home.state())?.bounds.x).toBeGreaterThan(SECOND.bounds.x)
  const typed = await askWithImages(app, 1, async () => expect(await ask(app, 'What is this?')).toBe('sent'))
  expect(typed.images).toEqual([{ id: `t${typed.turnId}-full`, displayId: '2', width: 1600, height: 683 }])
  const [full] = server.record.images()
  expect(await difference(full?.jpeg, without, SECOND.bounds)).toBeLessThan(2)
  expect(await difference(full?.jpeg, await look(app), SECOND.bounds)).toBeGreaterThan(4)

  await keyboard.press('Escape')
  const spoken = await askWithImages(app, 2, () => circle(app, invoices))
  expect(spoken.images.map(({ id }) => id)).toEqual([`t${spoken.turnId}-full`, `t${spoken.turnId}-crop`])
  expect(spoken.images.map(({ displayId }) => displayId)).toEqual(['2', '2'])
  // Read as well as from the display itself, though the one where they began is smaller.
  expect(spoken.images[0]).toMatchObject({ width: 1600, height: 683 })
  const crop = server.record.images().at(-1)
  if (crop?.header.kind !== 'crop' || !crop.header.origin || !crop.header.scale) throw new Error('no crop')
  // Where its header says that it lies, the screen shows the same.
  const { origin, scale, width, height } = crop.header
  const points = SECOND.bounds.width / (spoken.images[0]?.width ?? 0)
  const place = {
    x: SECOND.bounds.x + origin.x * points,
    y: SECOND.bounds.y + origin.y * points,
    width: (width / scale) * points,
    height: (height / scale) * points,
  }
  expect(place.x).toBeLessThan(invoices.x)
  expect(place.x + place.width).toBeGreaterThan(invoices.x + invoices.width)
  expect(place.width).toBeLessThan(invoices.width * 1.4)
  expect(await difference(crop.jpeg, without, place)).toBeLessThan(3)
})

test('a system that shows every window in captures has them hidden, and gets them back whatever comes of it', async () => {
  const app = await startTovrane({ person: true, platform: 'win32', systemVersion: '10.0.19040', settings: { voice: { uiLang: 'en' } } })
  const { desktop, home, keyboard, server } = app
  await home.connection('Ready')
  const shown = async () => (await desktop.windows()).map(({ page, visible }) => [page, visible])
  const before = await shown()
  const withHome = await look(app)

  await askWithImages(app, 1, () => ask(app, 'What is this?'))
  expect(await shown()).toEqual(before)
  await desktop.setAccess('screen', 'denied')
  expect(await ask(app, 'And this?')).toBe('sent')
  expect((await server.record.next('ask')).images).toHaveLength(0)
  expect(app.log).toContain('[voice] capture failed: empty')
  expect(await shown()).toEqual(before)

  const { bounds } = (await home.state()) ?? {}
  if (!bounds) throw new Error('no Home')
  await keyboard.press('Escape')
  await expect.poll(() => home.state()).toMatchObject({ visible: false })
  const [full] = server.record.images()
  const screen = { x: 0, y: 0, width: 1440, height: 900 }
  expect(await difference(full?.jpeg, await look(app), screen)).toBeLessThan(3)
  expect(await difference(full?.jpeg, withHome, screen)).toBeGreaterThan(6)
})

test('a question from the composer has none of the windows that come back while its picture is taken', async () => {
  const app = await startTovrane({ person: true, systemVersion: '26.1', settings: { voice: { uiLang: 'en' } } })
  await app.home.connection('Ready')
  expect(await app.home.state()).toMatchObject({ visible: true })
  const picture = async () => {
    await askWithImages(app, 1, () => askInComposer(app, 'What is this?'))
    return app.server.record.images().at(-1)?.jpeg ?? Buffer.of()
  }
  // Home gives the keyboard back, for which all windows go and come again.
  const fromHome = await picture()
  const fromElsewhere = await picture()
  const { width, height } = await sharp(fromElsewhere).metadata()
  expect(await difference(fromHome, fromElsewhere, { x: 0, y: 0, width, height })).toBeLessThan(0.6)
})
