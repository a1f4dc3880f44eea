import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ACCOUNT_DELETE_CONFIRM, parseServerMessage, type ClientMessage, type ServerMessage } from '@tovrane/protocol'
import { afterEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startPracticeServer, type PracticeServer, type PracticeServerOptions } from '.'

const hello: ClientMessage = { type: 'hello', protocolVersion: 14, appVersion: '1.0.0', platform: 'darwin', deviceId: 'd', accessToken: 'tst-badge' }
const device = { deviceId: 'd', platform: 'darwin', appVersion: '1.0.0', fingerprint: 'f'.repeat(64) }
const image = { id: 't1-full', displayId: '1', width: 1600, height: 1000 }
const ask = (turnId: number, extras: object = {}): object => ({
  type: 'ask', turnId, text: 'Where is Save?', lang: 'en', mode: 'auto', images: [image],
  context: { appName: '', windowTitle: '', uiLang: 'en' }, ...extras,
})

const open: { stop(): void | Promise<void> }[] = []
afterEach(async () => {
  for (const one of open.splice(0)) await one.stop()
})

async function start(options?: PracticeServerOptions): Promise<PracticeServer> {
  const server = await startPracticeServer(options)
  open.push(server)
  return server
}

/** What the app's connection would see. */
async function connect(server: PracticeServer, first: object = hello) {
  const socket = new WebSocket(server.url)
  open.push({ stop: () => socket.terminate() })
  const messages: ServerMessage[] = []
  const seen = { messages, mp3: 0, closed: 0, pongs: 0, socket, send: (message: object) => socket.send(JSON.stringify(message)) }
  socket.on('message', (data: Buffer, binary) => (binary ? (seen.mp3 += data.length - 5) : messages.push(parseServerMessage(JSON.parse(String(data))))))
  socket.on('close', (code) => (seen.closed = code))
  socket.on('pong', () => (seen.pongs += 1))
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject))
  seen.send(first)
  return seen
}

const types = (messages: ServerMessage[]): string[] => messages.map((message) => message.type)

async function post(server: PracticeServer, path: string, body: object | string, token?: string) {
  const base = server.url.replace('ws:', 'http:').replace('/ws', '')
  const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) }
  const answer = await fetch(base + path, { method: 'POST', headers, body: JSON.stringify(body) })
  const text = await answer.text()
  return { status: answer.status, body: text ? JSON.parse(text) : null }
}

async function signIn(server: PracticeServer) {
  const email = 'a@b.example'
  await post(server, '/auth/code', { email, locale: 'en' })
  return (await post(server, '/auth/verify', { email, code: server.accounts.codeFor(email), device })).body
}

test('hears a spoken question and answers it aloud in its language', async () => {
  const server = await start()
  const app = await connect(server)
  app.send({ type: 'voice.start', turnId: 1, lang: 'uz' })
  await expect.poll(() => types(app.messages)).toContain('voice.ready')
  app.send({ type: 'voice.stop', turnId: 1 })
  await expect.poll(() => app.messages.at(-1)).toMatchObject({ type: 'voice.final', lang: 'uz' })
  app.send(ask(1, { lang: 'uz' }))
  await expect.poll(() => app.messages.at(-1)).toEqual({ type: 'tts.end', turnId: 1 })
  expect(app.messages.find((message) => message.type === 'tts.sentence')?.text).toContain('Salom')
  expect(app.mp3).toBeGreaterThan(40_000)
})

test('takes the phrase that the person chooses for what they say, also while they speak', async () => {
  const server = await start()
  const app = await connect(server)
  app.send({ type: 'voice.start', turnId: 1, lang: 'en' })
  await expect.poll(() => app.messages.at(-1)).toMatchObject({ type: 'voice.partial', text: 'What is' })
  expect((await post(server, '/practice/said', 'Draw it')).body).toMatchObject({ chosen: 'Draw it' })
  await expect.poll(() => app.messages.at(-1)).toMatchObject({ type: 'voice.partial', text: 'Draw it' })
  app.send({ type: 'voice.stop', turnId: 1 })
  await expect.poll(() => app.messages.at(-1)).toMatchObject({ type: 'voice.final', text: 'Draw it' })
})

test('says that it cannot see the screen when a question brings no picture', async () => {
  const app = await connect(await start())
  app.send(ask(1, { images: [] }))
  await expect.poll(() => app.messages.find(({ type }) => type === 'tts.sentence')).toMatchObject({ text: "I can't see the screen." })
})

test.each(['ru', 'en', 'uz'])('draws about the window in front, whatever lies behind it, also of a letter that is gone (%s)', async (lang) => {
  const server = await start()
  const app = await connect(server)
  const names = ['form', 'list', 'editor', 'invoice', 'mail', 'terminal', 'signin']
  const spots = Object.fromEntries(
    ['name', 'news', 'overdue', 'letter', 'day', 'customer', 'spam', 'shell', 'password'].map((spot) => [spot, { x: 9, y: 9, width: 9, height: 9 }]),
  )
  for (const [at, front] of names.entries()) {
    const turnId = at + 1
    const samples = [front, ...names].map((name) => ({ name, spots: name === 'mail' ? {} : spots, facts: {} }))
    server.screen.take({ displays: [{ id: '1', bounds: { x: 0, y: 0, width: 1600, height: 1000 } }], samples })
    app.send(ask(turnId, { lang, text: 'draw: нарисуй, chiz' }))
    await expect.poll(() => app.messages.at(-1)).toEqual({ type: 'tts.end', turnId })
  }
  const titles = app.messages.flatMap((message) => (message.type === 'board.open' ? [message.title] : []))
  expect(new Set(titles).size).toBe(names.length)
})

test('plays a script of steps, an agent task and a board, and stops at a cancel', async () => {
  const server = await start()
  const app = await connect(server)
  server.on('ask', async (turn) => {
    turn.say('Press Save.').step({ at: { x: 40, y: 20, width: 80, height: 30 }, label: 'Save' })
    const boardId = turn.board({ title: 'Saving', parts: [[{ type: 'text', text: 'One' }]] })
    turn.say('It keeps your work.', { board: { boardId, part: 0 } })
    const result = await turn.task({ title: 'Save it' }).act({ kind: 'key', keys: 'ctrl+s', repeat: 1 })
    turn.say(result.ok ? 'Done.' : 'Not done.')
    await turn.pause(60_000)
    turn.say('Never heard.')
  })
  app.send(ask(1))
  const action = await vi.waitFor(() => {
    const found = app.messages.find((message) => message.type === 'agent.action')
    if (!found) throw new Error('no action yet')
    return found
  })
  app.send({ type: 'agent.action.result', taskId: action.taskId, actionId: action.actionId, ok: true })
  await expect.poll(() => app.messages.findLast((message) => message.type === 'tts.sentence')?.text).toBe('Done.')
  app.send({ type: 'cancel', turnId: 1 })
  await server.record.next('cancel')
  expect(types(app.messages)).toEqual(expect.arrayContaining(['step', 'board.open', 'board.part', 'board.end', 'agent.plan']))
  expect(types(app.messages)).not.toContain('tts.end')
})

test('refuses, falls silent, cuts the line and comes back on the same port', async () => {
  const server = await start()
  server.refuseTokens()
  const refused = await connect(server)
  await expect.poll(() => refused.closed).toBe(4401)

  server.refuseVersion()
  const old = await connect(server)
  await expect.poll(() => old.closed).toBe(4426)
  expect(old.messages).toMatchObject([{ type: 'error', code: 'upgrade_required', protocol: { min: 15, max: 15 } }])

  server.welcome()
  const app = await connect(server)
  await expect.poll(() => types(app.messages)).toContain('hello.ok')
  server.fallSilent()
  app.socket.ping()
  app.send(ask(1))
  await server.record.next('ask')
  expect([app.pongs, types(app.messages)]).toEqual([0, ['hello.ok', 'plan.status']])

  server.welcome()
  server.cut()
  await expect.poll(() => app.closed).toBe(1006)
  const { url } = server
  await server.stop()
  await expect(connect(server)).rejects.toThrow()
  await server.start()
  expect(server.url).toBe(url)
  const again = await connect(server)
  await expect.poll(() => types(again.messages)).toContain('hello.ok')
})

test('rotates refresh tokens, forgives a lost answer and ends a stolen session', async () => {
  const server = await start()
  const first = await signIn(server)
  const refresh = (refreshToken: string) => post(server, '/auth/refresh', { refreshToken, appVersion: '1' })
  const second = (await refresh(first.refreshToken)).body
  expect((await refresh(first.refreshToken)).body.refreshToken).toBe(second.refreshToken)
  const third = (await refresh(second.refreshToken)).body
  expect(third.refreshToken).not.toBe(second.refreshToken)
  expect(await refresh(first.refreshToken)).toMatchObject({ status: 401, body: { error: 'invalid_token' } })
  expect((await refresh(third.refreshToken)).status).toBe(401)
  const app = await connect(server, { ...hello, accessToken: third.accessToken })
  await expect.poll(() => app.closed).toBe(4401)
})

test('answers a route as the script says, and deletes an account only with the confirmation', async () => {
  const server = await start()
  const stop = server.onHttp('POST /auth/code', () => ({ status: 429, body: { error: 'rate_limited', retryAfterSec: 60 } }))
  expect((await post(server, '/auth/code', { email: 'a@b.example' })).status).toBe(429)
  stop()
  const { accessToken } = await signIn(server)
  expect((await post(server, '/account/delete', { confirm: 'yes' }, accessToken)).status).toBe(400)
  expect((await post(server, '/account/delete', { confirm: ACCOUNT_DELETE_CONFIRM }, accessToken)).status).toBe(204)
  expect((await post(server, '/account/survey', {}, accessToken)).status).toBe(401)
  expect(server.record.calls('/auth/code').map((call) => call.status)).toEqual([429, 200])
})

test('who comes back after a restart finds their plan and what was said, and a new account finds nothing', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'practice-'))
  open.push({ stop: () => rmSync(folder, { recursive: true }) })
  const file = join(folder, 'new', 'server.json')
  const server = await start({ file })
  const { accessToken, refreshToken } = await signIn(server)
  expect(server.customers.of('a@b.example').plan).toMatchObject({ plan: 'free', guide: { used: 0 } })
  expect(server.conversations.of('a@b.example')).toEqual([])
  await post(server, '/billing/promo', { code: 'TRY-PRO' }, accessToken)
  const app = await connect(server, { ...hello, accessToken })
  app.send(ask(1))
  await expect.poll(() => app.messages.at(-1)).toEqual({ type: 'tts.end', turnId: 1 })
  // What is kept holds though the server never gets to say goodbye.
  const next = await start({ file })
  expect((await post(next, '/auth/refresh', { refreshToken, appVersion: '1' })).status).toBe(200)
  expect(next.customers.of('a@b.example')).toEqual(server.customers.of('a@b.example'))
  expect(next.customers.of('a@b.example').plan).toMatchObject({ plan: 'pro', guide: { used: 1, limit: 400 } })
  expect(next.conversations.of('a@b.example')).toEqual(server.conversations.of('a@b.example'))
  expect(next.conversations.of('a@b.example')).toMatchObject([{ title: 'Where is Save?', entries: [{}, { text: expect.stringContaining('Ask me something else') }] }])
  expect((await post(next, '/billing/promo', { code: 'TRY-PRO' }, (await signIn(next)).accessToken)).body).toEqual({ error: 'promo_already_used' })

  vi.useFakeTimers({ now: Date.now() + 40 * 24 * 3_600_000, toFake: ['Date'] })
  expect((await start({ file })).customers.of('a@b.example').plan).toMatchObject({ plan: 'free', guide: { used: 0, limit: 20 } })
  vi.useRealTimers()
})

test('refuses a port that another one holds, so that the caller can take a free one', async () => {
  const port = Number(new URL((await start()).url).port)
  await expect(start({ port })).rejects.toThrow('EADDRINUSE')
})
