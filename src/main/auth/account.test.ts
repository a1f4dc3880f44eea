import type { PlanStatus, ServerMessage } from '@tovrane/protocol'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { AccountState, LimitEvent } from '../../shared/account'
import { createAccount } from './account'
import { createAuthFetch } from './auth-fetch'
import { FIRST_RUN_RESET, watchLeaving } from './leaving'
import { ANNA, fakeServer, memoryStore, NO_ANSWER, settle, status, tokens } from './server.fixture'
import { AuthSession } from './session'
import type { StoredSession } from './token-store'

const plan = (used: number): PlanStatus => ({
  plan: 'free',
  guide: { used, limit: 20 },
  agent: { used: 0, limit: null },
  periodEnd: '2026-04-01T00:00:00Z',
  planEndsAt: null,
  graceEndsAt: null,
  paidThrough: null,
})
const pushed = (used: number): ServerMessage => ({ type: 'plan.status', status: plan(used) })
const me = (used: number) => ({ ok: true as const, value: { user: {}, plan: plan(used) } })

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

/** Signed in since the last run; the plan was asked for and the token is there. */
async function open(saved: StoredSession | null = ANNA) {
  const server = fakeServer()
  const store = memoryStore(saved)
  const session = new AuthSession({
    api: server.api,
    store,
    device: async () => ({ deviceId: 'd', platform: 'darwin', appVersion: '1', fingerprint: 'f' }),
    locale: () => 'en',
    appVersion: '1',
    now: () => now,
    elapsed: () => now,
    log: () => {},
  })
  let now = Date.now()
  const shown: AccountState[] = []
  const limits: LimitEvent[] = []
  const web = vi.fn<typeof fetch>()
  const account = createAccount({
    session,
    api: server.api,
    authFetch: createAuthFetch({ base: 'https://tovrane.test', session, fetch: web }),
    now: () => 1,
    showState: (state) => shown.push(state),
    showLimit: (event) => limits.push(event),
  })
  const settings = vi.fn()
  const clearTasks = vi.fn()
  watchLeaving({
    session,
    onUserLeft: account.onUserLeft,
    clearTasks,
    clearDraft: () => {},
    updateSettings: settings,
    dropSettingsBackup: vi.fn(),
    log: () => {},
  })
  session.start()
  await server.last().answer(tokens(1))
  await settle()
  return {
    server,
    session,
    account,
    store,
    shown,
    limits,
    web,
    settings,
    clearTasks,
    later: (ms: number) => void (now += ms),
    async signInAs(email: string) {
      void session.requestCode(email)
      await server.last().answer({ ok: true, value: { resendAfterSec: 0 } })
      void session.verify('012345')
      await settle()
      await server.last().answer(tokens(7, { id: email, email }))
    },
  }
}

describe('the plan', () => {
  test('is asked for at a sign-in and then follows the server, shown once for each change', async () => {
    const { server, account, shown, limits } = await open()
    await server.last().answer(me(1))
    account.onServerMessage(pushed(1))
    account.onServerMessage(pushed(2))
    const opened = vi.fn()
    account.attachHome(opened)
    for (let n = 0; n < 2; n++) account.onServerMessage({ type: 'limit', kind: 'guide', reason: 'day', status: plan(2) })
    expect(shown.map((state) => state.plan?.guide.used)).toEqual([undefined, 1, 2])
    expect(account.state()).toEqual({ auth: { kind: 'signedIn', email: ANNA.email }, plan: plan(2) })
    const refused = { kind: 'guide', reason: 'day', status: plan(2), at: 1 }
    expect(limits).toEqual([refused, refused])
    expect(opened.mock.calls).toEqual([['chat'], ['chat']])
  })

  test('that was asked for before the server pushed a newer one, or before a sign-out, is dropped', async () => {
    const first = await open()
    first.account.onServerMessage(pushed(5))
    await first.server.last().answer(me(1))
    expect(first.account.state().plan?.guide.used).toBe(5)

    const second = await open()
    const asked = second.server.last()
    second.session.endLocally()
    await asked.answer(me(1))
    second.account.onServerMessage(pushed(3))
    await second.signInAs('boris@example.com')
    expect(second.shown.every((state) => state.plan === null)).toBe(true)
  })

  test('is asked for once more when the token was refused', async () => {
    const { server, account, later } = await open()
    later(60_000)
    await server.last().answer(status(401))
    await server.last().answer(tokens(2))
    expect(server.last()).toMatchObject({ route: 'me', body: 'access 2' })
    await server.last().answer(status(401))
    expect(server.sent('me')).toHaveLength(2)
    expect(account.state().plan).toBeNull()
  })
})

test('signing out takes along what the person left on this computer', async () => {
  const { account, server, settings, clearTasks, shown, session } = await open()
  settings.mockImplementation(() => expect(session.state.kind).toBe('signedIn'))
  const done = account.signOut()
  expect(settings).toHaveBeenCalledExactlyOnceWith(FIRST_RUN_RESET)
  expect(FIRST_RUN_RESET.profile).toEqual({ name: '', formal: false, owner: '' })
  expect(clearTasks).toHaveBeenCalledOnce()
  expect(shown.at(-1)).toEqual({ auth: { kind: 'signedOut' }, plan: null })
  await server.last().answer(NO_ANSWER)
  await done
})

test('a session that the server ended keeps the name and clears the tasks', async () => {
  const { session, server, settings, clearTasks, later } = await open()
  later(900_000)
  void session.accessToken()
  await server.last().answer(status(401, 'invalid_token'))
  expect(clearTasks).toHaveBeenCalledOnce()
  expect(settings).not.toHaveBeenCalled()
})

/** The deletion is on its way; `reply` is what comes back for it. */
async function openDeleting() {
  const app = await open()
  let request: { resolve(answer: Response): void; reject(error: Error): void } | undefined
  app.web.mockReturnValue(new Promise((resolve, reject) => (request = { resolve, reject })))
  async function reply(answer: Response | Error) {
    if (answer instanceof Error) request?.reject(answer)
    else request?.resolve(answer)
    await settle()
  }
  const deleted = app.account.delete()
  await settle()
  return { ...app, deleted, reply }
}
const gone = () => new Response(null, { status: 204 })
const lost = () => new TypeError('fetch failed')
const unsent = () => new Error('net::ERR_INTERNET_DISCONNECTED')

describe('deleting the account', () => {
  test('signs out with nothing left behind', async () => {
    const { deleted, reply, settings, session, store, server, web } = await openDeleting()
    expect(web.mock.calls[0]).toMatchObject(['https://tovrane.test/account/delete', { method: 'POST' }])
    await reply(gone())
    expect(await deleted).toEqual({ ok: true })
    expect(settings).toHaveBeenCalledExactlyOnceWith(FIRST_RUN_RESET)
    expect(session.state.kind).toBe('signedOut')
    expect(store.saved).toBeNull()
    expect(server.sent('logout')).toEqual([])
  })

  test.each([
    ['no longer knows the session', status(401, 'invalid_token'), { ok: true }, 1],
    ['renews it', tokens(2), { ok: false, error: 'failed' }, 0],
    ['does not answer either', NO_ANSWER, { ok: false, error: 'offline' }, 0],
  ])('whose answer was lost asks again: the server %s', async (_, answer, result, resets) => {
    const { deleted, reply, server, settings } = await openDeleting()
    await reply(lost())
    expect(server.last().route).toBe('refresh')
    await server.last().answer(answer)
    expect(await deleted).toEqual(result)
    expect(settings).toHaveBeenCalledTimes(resets)
  })

  test('that the server refuses or answers oddly is no deletion', async () => {
    const odd = await openDeleting()
    await odd.reply(new Response('{}', { status: 200 }))
    expect(await odd.deleted).toEqual({ ok: false, error: 'failed' })
    expect(odd.session.state.kind).toBe('signedIn')

    // The connection of a deleted account is closed first, which starts a pause of the renewals.
    const twice = await openDeleting()
    twice.session.invalidateAccess('access 1')
    await twice.reply(new Response(null, { status: 401 }))
    await twice.server.last().answer(status(401, 'invalid_token'))
    expect(await twice.deleted).toEqual({ ok: true })
  })

  test('with a session that was ended elsewhere is not told as done, and yet the name goes', async () => {
    const { deleted, reply, server, later, settings } = await openDeleting()
    later(60_000)
    await reply(new Response(null, { status: 401 }))
    await server.last().answer(status(401, 'invalid_token'))
    expect(await deleted).toEqual({ ok: false, error: 'signedOut' })
    expect(settings).toHaveBeenCalledExactlyOnceWith(FIRST_RUN_RESET)
  })

  test('with a renewal waiting sends nothing', async () => {
    const { session, account, web } = await open()
    session.invalidateAccess('access 1')
    expect(await account.delete()).toEqual({ ok: false, error: 'unsent' })
    expect(web).not.toHaveBeenCalled()
    expect(session.state.kind).toBe('signedIn')
  })

  test('that never left this computer deletes nothing, and says nothing of one before that may have', async () => {
    for (const [askedBefore, resets] of [[undefined, 0], [Date.now(), 1]] as const) {
      const { account, web, later, server, session, settings } = await open({ ...ANNA, deletionAskedAt: askedBefore })
      web.mockRejectedValue(unsent())
      expect(await account.delete()).toEqual({ ok: false, error: 'unsent' })
      later(900_000)
      void session.accessToken()
      await server.last().answer(status(401, 'invalid_token'))
      expect(settings).toHaveBeenCalledTimes(resets)
    }
  })

  test.each([
    ['before the answer is given up', false],
    ['while the server is asked again', true],
  ])('is not taken for done when the person signs out %s', async (_, checking) => {
    const { deleted, reply, account, server } = await openDeleting()
    if (checking) await reply(lost())
    const check = server.last()
    void account.signOut()
    if (checking) await check.answer(status(401, 'invalid_token'))
    else await reply(lost())
    expect(await deleted).toEqual({ ok: false, error: 'signedOut' })
  })

  test('answered late leaves the next person alone', async () => {
    const { deleted, reply, account, signInAs, session, settings } = await openDeleting()
    void account.signOut()
    await signInAs('boris@example.com')
    settings.mockClear()
    await reply(gone())
    expect(await deleted).toEqual({ ok: true })
    expect(session.state).toMatchObject({ kind: 'signedIn', email: 'boris@example.com' })
    expect(settings).not.toHaveBeenCalled()
  })

  test('that nobody could make sure of takes the name along once the server is heard again, even after a restart', async () => {
    const { deleted, reply, server, store, settings } = await openDeleting()
    await reply(lost())
    await server.last().answer(NO_ANSWER)
    expect(await deleted).toEqual({ ok: false, error: 'offline' })
    expect(settings).not.toHaveBeenCalled()

    for (const [ms, resets] of [[900_000, 1], [86_400_000, 0]] as const) {
      const next = await open(store.saved)
      next.later(ms)
      void next.session.accessToken()
      await next.server.last().answer(status(401, 'invalid_token'))
      expect(next.settings).toHaveBeenCalledTimes(resets)
    }
  })

  test('that the server has refused says nothing of a session that ends some day', async () => {
    const { deleted, reply, later, server, session, settings } = await openDeleting()
    await reply(new Response(null, { status: 500 }))
    expect(await deleted).toEqual({ ok: false, error: 'failed' })
    later(900_000)
    void session.accessToken()
    await server.last().answer(status(401, 'invalid_token'))
    expect(session.state.kind).toBe('signedOut')
    expect(settings).not.toHaveBeenCalled()
  })
})
