import { existsSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import * as tls from 'node:tls'
import { expect, inject, onTestFinished, test } from 'vitest'
import { startPracticeServer, type PracticeServer } from '../dev/server'
import { listen } from '../src/main/net/proxy/proxy.fixture'
import { ownCertificate } from '../src/main/net/ws-server.fixture'
import { startTovrane, type Tovrane } from './app'
import { CoreProcess } from './core-process'

const EMAIL = 'anna@example.com'

async function startSignedOut(): Promise<Tovrane> {
  const app = await startTovrane({ realSignIn: true, settings: { voice: { uiLang: 'en' }, onboarding: { done: true } } })
  // Whoever wants to ask something is shown where to sign in.
  await app.hooks.emitHotkey('listen.start')
  const field = app.home.page.getByLabel('Email')
  await expect.poll(async () => (await field.boundingBox())?.width).toBeGreaterThan(200)
  await app.home.pointAtCard()
  return app
}

/** As a person does, with the code from the e-mail. */
async function signIn(app: Tovrane): Promise<void> {
  const { home, server } = app
  const { page } = home
  await page.getByLabel(/I accept/).check()
  await page.getByLabel('Email').fill(` ${EMAIL.toUpperCase()}`)
  await page.getByRole('button', { name: 'Get code' }).click()
  await home.shows(`Sent to ${EMAIL}`)
  await page.getByLabel('Code from the email').fill(server.accounts.codeFor(EMAIL) ?? '')
  await app.keyboard.press('Enter')
  await page.getByRole('tab').first().waitFor()
  await home.open('settings/account')
  await home.shows(EMAIL)
  await home.connection('Ready')
}

function lastOfLine({ server }: Tovrane) {
  return server.record.all.findLast(({ kind }) => kind === 'opened' || kind === 'closed')?.kind
}

function fileOf(app: Tovrane, name: string): string {
  return readFileSync(join(app.userData, name), 'utf8')
}

test('a person signs in with a code, is still there after a restart, and leaves without a trace', async () => {
  const app = await startSignedOut()
  await app.home.connection('Sign in')
  await signIn(app)
  await app.hooks.updateSettings({ profile: { name: 'Anna', owner: EMAIL }, onboarding: { done: true } })

  await app.restart()
  await app.home.open('settings/account')
  await app.home.shows(EMAIL)
  await app.home.connection('Ready')

  await app.home.page.getByRole('button', { name: 'Sign out' }).click()
  await app.home.page.getByLabel('Email').waitFor()
  await app.server.record.until(() => app.server.record.calls('/auth/logout').length === 1, 'the logout')
  await app.server.record.until(() => lastOfLine(app) === 'closed', 'the end of the connection')
  expect(JSON.parse(fileOf(app, 'auth.json'))).toEqual({})
  expect(fileOf(app, 'settings.json')).not.toMatch(/anna/i)
  expect(existsSync(join(app.userData, 'settings.json.bak'))).toBe(false)
  expect(app.log).not.toMatch(/anna/i)
})

test('who signs out hears no more of an answer', async () => {
  const app = await startSignedOut()
  await signIn(app)
  await app.hooks.overlaysReady()
  await expect.poll(() => app.hooks.audioPages()).toBe(1)
  const looksLike = (state: string) => expect.poll(async () => (await app.hooks.notchState()).view.state).toBe(state)

  app.server.on('ask', (turn) => turn.say('This answer is a long one.', { seconds: 300 }))
  await app.hooks.askTyped('What is this?')
  await looksLike('speak')
  await app.home.page.getByRole('button', { name: 'Sign out' }).click()
  await looksLike('rest')
})

test('a token that runs out is renewed once, and the person notices nothing', async () => {
  const app = await startSignedOut()
  const { home, server } = app
  const { accounts, record } = server
  // The app renews a minute ahead. Every token after the first lives long, however slow this machine is just now.
  accounts.accessLifeSec = 62
  server.onHttp('POST /auth/refresh', () => void (accounts.accessLifeSec = 900))
  await signIn(app)
  const greeted = record.messages('hello').length

  // One second more, because the server tells its clock in whole ones.
  await sleep(3_000)
  server.cut()
  await record.until(() => record.messages('hello').length > greeted, 'the app again')
  await home.connection('Ready')
  await home.shows(EMAIL)
  expect(record.messages('hello')).toHaveLength(greeted + 1)
  expect(record.calls('/auth/refresh')).toHaveLength(1)
})

test('a deletion that was never sent is told so, and one whose answer was lost is made sure of', async () => {
  const app = await startSignedOut()
  const { page } = app.home
  await signIn(app)
  await app.hooks.updateSettings({ profile: { name: 'Anna', owner: EMAIL } })

  const deleteAccount = async () => {
    await page.getByRole('button', { name: 'Delete account' }).click()
    await page.getByRole('button', { name: 'Delete', exact: true }).click()
  }
  await app.server.stop()
  await deleteAccount()
  await app.home.shows('No connection to the server')
  await app.server.start()

  const lose = app.server.onHttp('POST /account/delete', () => 'lost')
  await deleteAccount()
  await app.home.shows("Couldn't delete, try again")
  await app.home.shows(EMAIL)

  lose()
  app.server.onHttp('POST /account/delete', () => {
    app.server.accounts.delete(EMAIL)
    return 'lost'
  })
  await deleteAccount()
  await page.getByLabel('Email').waitFor()
  expect(app.log).toContain('[account] delete: no answer: the session is gone: deleted')
  expect(app.server.record.calls('/auth/logout')).toHaveLength(0)
  expect(fileOf(app, 'settings.json')).not.toMatch(/anna/i)
})

/** The server's development mode, which takes a code that was agreed on. */
async function startDevelopmentServer(): Promise<PracticeServer> {
  const server = await startPracticeServer()
  onTestFinished(() => server.stop())
  const { accounts } = server
  server.onHttp('POST /auth/verify', () => {
    const tokens = accounts.verify(EMAIL, accounts.codeFor(EMAIL) ?? '', 'en')
    return typeof tokens === 'string' ? undefined : { status: 200, body: tokens }
  })
  return server
}

/** Starts the app as a developer does, who is signed in by itself, and resolves once the server knows it. */
async function startForDeveloper({ record, url }: PracticeServer, config: string, env: NodeJS.ProcessEnv = {}): Promise<CoreProcess> {
  const greeted = record.messages('hello').length
  const core = new CoreProcess(inject('out'), {
    ...process.env,
    XDG_CONFIG_HOME: config,
    TOVRANE_SERVER_URL: url,
    TOVRANE_DEV: '1',
    TOVRANE_DEV_EMAIL: EMAIL,
    TOVRANE_DEV_CODE: '012345',
    ...env,
  })
  onTestFinished(() => core.kill())
  await record.until(() => record.messages('hello').length > greeted, 'the app')
  return core
}

test('outside a test run the session lies protected in its file, and is found there again', async () => {
  const server = await startDevelopmentServer()
  const config = mkdtempSync(join(tmpdir(), 'tovrane-'))
  await (await startForDeveloper(server, config)).quit()
  const file = readdirSync(config, { recursive: true, encoding: 'utf8' }).find((path) => basename(path) === 'auth.json')
  const { session } = JSON.parse(readFileSync(join(config, file ?? ''), 'utf8'))
  expect(Buffer.from(session, 'base64').toString('latin1')).not.toMatch(/refreshToken|anna/)

  await (await startForDeveloper(server, config)).quit()
  expect(server.record.calls('/auth/code')).toHaveLength(1)
  expect(server.record.calls('/auth/refresh')).toHaveLength(1)
})

test.skipIf(!('setDefaultCACertificates' in tls))(
  'behind a virus scanner that opens encrypted traffic and signs it with a root of its own, a person signs in and is connected',
  async () => {
    const server = await startDevelopmentServer()
    const config = mkdtempSync(join(tmpdir(), 'tovrane-'))
    const certificate = ownCertificate()
    const systemStore = join(config, 'roots.pem')
    writeFileSync(systemStore, certificate.cert)
    const scanner = tls.createServer(certificate, (near) => {
      const far = connect(Number(new URL(server.url).port), '127.0.0.1')
      near.pipe(far).pipe(near)
      for (const end of [near, far]) end.on('error', () => {})
    })
    onTestFinished(() => void scanner.close())
    const TOVRANE_SERVER_URL = `wss://localhost:${await listen(scanner)}/ws`
    await (await startForDeveloper(server, config, { TOVRANE_SERVER_URL, SSL_CERT_FILE: systemStore })).quit()
  },
)
