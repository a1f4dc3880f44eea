import { spawn } from 'node:child_process'
import { appendFileSync, cpSync, existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findBrowser } from '../desktop/computer/find-browser.mjs'

/** A checkout of its own, so that the test can change its files. */
function copyCheckout(): string {
  const folder = mkdtempSync(join(tmpdir(), 'tovrane-checkout-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  for (const name of ['src', 'packages', 'dev', 'build', 'package.json', 'package-lock.json']) cpSync(name, join(folder, name), { recursive: true })
  symlinkSync(`${process.cwd()}/node_modules`, join(folder, 'node_modules'))
  return folder
}

test('npm run dev shows a changed page at once and starts anew with a changed core', async () => {
  const checkout = copyCheckout()
  const env = { ...process.env, XDG_CONFIG_HOME: join(checkout, 'config'), TOVRANE_DESKTOP_HEADLESS: '1' }
  const dev = spawn(process.execPath, ['dev/tools/dev.mjs'], { cwd: checkout, env })
  const ended = new Promise((resolve) => dev.once('exit', resolve))
  let said = ''
  for (const stream of [dev.stdout, dev.stderr]) stream.on('data', (text) => (said += text))
  onTestFinished(async () => {
    dev.kill('SIGINT')
    await ended
  })
  const says = (text: string | RegExp) => vi.waitFor(() => expect(said).toMatch(text), { timeout: 120_000 })

  await says(/http:\S+/)
  // From another machine only the printed port can be reached.
  const browser = await chromium.launch({ executablePath: findBrowser() ?? '', args: ['--host-resolver-rules=MAP 127.0.0.1 ~NOTFOUND'] })
  onTestFinished(() => browser.close())
  const desktop = await browser.newPage()
  await desktop.goto(/http:\S+/.exec(said)?.[0] ?? '')
  const home = desktop.frameLocator('iframe[data-page="home"]')
  await home.getByRole('heading').first().waitFor()

  appendFileSync(join(checkout, 'src/renderer/home/main.tsx'), "\ndocument.body.className = 'changed'\n")
  await home.locator('body.changed').waitFor()

  const core = join(checkout, 'src/main/index.ts')
  const sound = readFileSync(core, 'utf8')
  writeFileSync(core, `${sound}\nthrow new Error('a broken core')\n`)
  await says('the next change starts it anew')
  writeFileSync(core, `${sound}\nconsole.info('a changed core')\n`)
  await says('a changed core')
  await home.getByRole('heading').first().waitFor()
  expect(existsSync(join(checkout, 'out/.built'))).toBe(false)
})
