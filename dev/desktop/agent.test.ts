import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { chromium, type Locator, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { CoreProcess } from '../../e2e/core-process'
import { labelHash } from '../../src/main/agent/readers/label-hash'
import { findBrowser } from './computer/find-browser.mjs'
import type { World } from './fixture/core'

// A window that loads while Playwright takes hold of the page would count as the page itself going elsewhere.
process.env['PLAYWRIGHT_SKIP_NAVIGATION_CHECK'] = '1'

const folder = mkdtempSync(`${process.cwd()}/out-`)
const fixture = join(import.meta.dirname, 'fixture')

beforeAll(() => void execFileSync(process.execPath, [join(fixture, 'build.mjs'), folder]))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

type Click = { at: { x: number; y: number }; count: 1 | 2 }

/** The agent's hands and eyes, on the sample windows. */
async function desktop(platform: 'darwin' | 'win32', inTab = false) {
  const env = { TOVRANE_DESKTOP_HEADLESS: '1', TOVRANE_DESKTOP_ONE_PROCESS: '1', TOVRANE_DESKTOP_PLATFORM: platform, XDG_CONFIG_HOME: join(folder, platform), FIXTURE: fixture }
  const core = new CoreProcess(folder, { ...process.env, ...env })
  onTestFinished(() => core.quit())
  const own = await core.desktop.cdpUrl()
  const browser = await (inTab ? chromium.launch({ executablePath: findBrowser() ?? '' }) : chromium.connectOverCDP(own))
  onTestFinished(() => browser.close())
  const page = inTab ? await browser.newPage() : (browser.contexts()[0]?.pages()[0] as Page)
  if (inTab) await page.goto(`http://desktop.localhost:${readFileSync(join(folder, platform, 'Tovrane/desktop-port'), 'utf8')}`)
  page.setDefaultTimeout(120_000)
  const inCore = <Result>(work: (world: World) => Result) => core.desktop.hook('run', work.toString()) as Promise<Awaited<Result>>
  const given = <Result>(work: (world: World, value: never) => Result, value: unknown) =>
    core.desktop.hook('run', `(world) => (${work})(world, ${JSON.stringify(value)})`) as Promise<Awaited<Result>>
  return {
    core,
    page,
    sample: (name: string) => page.frameLocator(`iframe[data-sample="${name}"]`),
    inCore,
    click: async (what: Locator, count: 1 | 2 = 1) =>
      given(({ act }, there) => act({ kind: 'click', button: 'left', modifiers: [], ...(there as Click) }), { at: await centre(what), count }),
    type: (text: string) => given(({ act }, said) => act({ kind: 'type', text: said }), text),
    keys: (keys: string) => given(({ act }, said) => act({ kind: 'key', keys: said, repeat: 1 }), keys),
    labelAt: async (what: Locator) => given(({ agent }, at) => agent.reader.labelAt(at), await centre(what)),
  }
}

async function centre(what: Locator) {
  const box = await what.boundingBox()
  if (!box) throw new Error('it is not on the screen')
  return { x: Math.round(box.x + box.width / 2), y: Math.round(box.y + box.height / 2) }
}

test.each([
  ['darwin', 'its own browser', false],
  ['win32', 'its own browser', false],
  ['darwin', "somebody's tab", true],
  ['win32', "somebody's tab", true],
] as const)('on %s, in %s, the agent reads, clicks and types in the sample windows', async (platform, _where, inTab) => {
  const { core, sample, inCore, click, type, keys, labelAt } = await desktop(platform, inTab)
  const form = sample('form')
  // What is read too slowly counts as unread, and a busy machine may need more than one look.
  await expect.poll(() => labelAt(form.getByRole('button', { name: 'Save' }))).toMatchObject({ label: 'Save', readable: true })
  const mail = form.getByLabel('E-mail')
  await mail.fill('one')
  await click(mail, 2)
  await type('two')
  expect(await mail.inputValue()).toBe('two')
  await mail.clear()
  expect(await click(form.getByLabel('Name'))).toMatchObject({ outcome: 'ok', path: 'mouse' })
  await type('Малика Oʻ\tmalika@example.com')
  expect(await mail.inputValue()).toBe('malika@example.com')
  await click(form.getByRole('button', { name: 'Save' }))
  await form.getByText('Малика Oʻ is saved.').waitFor()

  await core.desktop.frontSample('editor')
  const letter = sample('editor').getByRole('textbox')
  await click(letter)
  await keys('ctrl+a')
  await click(sample('editor').getByRole('button', { name: 'Bold' }))
  await letter.locator('b').first().waitFor()

  await core.desktop.frontSample('terminal')
  const shell = sample('terminal').getByLabel('Shell')
  await click(shell)
  await type('mkdir plans\nls\nrm')
  await keys('ctrl+c')
  await expect.poll(() => shell.inputValue()).toMatch(/ls\ninvoices.csv {2}letter.txt {2}photos {2}plans\n.*% $/)

  await core.desktop.frontSample('signin')
  await click(sample('signin').getByLabel('Password'))
  await expect.poll(() => inCore(({ agent }) => agent.reader.focus())).toMatchObject({ secret: true, readable: true, secureInput: true })
})

test('on macOS it also presses, opens apps and arranges their windows', async () => {
  const { core, sample, inCore, labelAt } = await desktop('darwin')
  expect(await inCore(({ act }) => act({ kind: 'open_app', name: 'terminal' }))).toMatchObject({ outcome: 'ok' })
  const shell = sample('terminal').getByLabel('Shell')
  await expect.poll(() => labelAt(shell)).toMatchObject({ content: true, app: { name: 'Terminal', id: 'desktop.terminal' } })

  await core.desktop.frontSample('mail')
  const mail = sample('mail')
  const remove = mail.getByRole('button', { name: 'Delete' })
  let seen: Awaited<ReturnType<typeof labelAt>> = null
  await expect.poll(async () => (seen = await labelAt(remove))).toMatchObject({ label: 'Delete', pressable: true, app: { name: 'Mail' } })
  const at = await centre(remove)
  const press = (label: string) => {
    const judged = JSON.stringify({ pid: seen?.pid, labelHash: labelHash(label) })
    return core.desktop.hook('run', `({ agent }) => agent.reader.press(${JSON.stringify(at)}, ${judged}, new AbortController().signal)`)
  }
  expect(await press('Reply')).toMatchObject({ outcome: 'changed' })
  expect(await press('Delete')).toMatchObject({ outcome: 'pressed' })
  await mail.getByText('Deleted.').waitFor()

  expect(await inCore(({ act }) => act({ kind: 'place_window', app: 'Mail', region: 'right' }))).toMatchObject({ outcome: 'ok' })
  expect((await centre(remove)).x).toBeGreaterThan(at.x + 100)
  expect(await inCore(({ act }) => act({ kind: 'clear_windows', keep: 'Mail' }))).toMatchObject({ outcome: 'ok' })
  const apps = () => inCore(async ({ readOpenWindows }) => (await readOpenWindows())?.windows.map(({ app }) => app))
  // A terminal stays where it is.
  expect(await apps()).toEqual(['Mail', 'Terminal'])
  await inCore(({ act }) => act({ kind: 'restore_windows' }))
  expect((await apps())?.toSorted()).toEqual(['Contacts', 'Ledger', 'Mail', 'Terminal', 'Writer'])
})

test('on Windows every window is where it is seen, on displays of any scale, and none stays on one that is gone', async () => {
  const { core, page, inCore } = await desktop('win32')
  const laptop = { id: 1, bounds: { x: 0, y: 0, width: 1536, height: 864 }, scaleFactor: 1.25 }
  await core.desktop.setDisplays([laptop, { id: 2, bounds: { x: 1536, y: 0, width: 1280, height: 800 }, scaleFactor: 1 }])
  const seen = async (app: string) => {
    const { x, y } = (await page.locator('section.window', { hasText: app }).boundingBox()) ?? {}
    return { x, y }
  }
  const told = async (name: string) => {
    const read = await inCore(({ readOpenWindows }) => readOpenWindows())
    const { x, y } = read?.windows.find(({ app }) => app === name)?.bounds ?? {}
    return { x, y }
  }
  const places = async () => [await told('Contacts'), await told('Ledger')]
  const invoices = await seen('Invoices')
  // On a busy machine the first list can come too late.
  await expect.poll(places).toEqual([await seen('New customer'), invoices])

  const bar = await seen('New customer')
  await page.mouse.move(Number(bar.x) + 100, Number(bar.y) + 14)
  await page.mouse.down()
  await page.mouse.move(1800, 214)
  await page.mouse.up()
  await expect.poll(places).toEqual([{ x: 1700, y: 200 }, invoices])
  await core.desktop.setDisplays([laptop])
  await expect.poll(places).toEqual([{ x: 1536 - 440, y: 200 }, invoices])
})
