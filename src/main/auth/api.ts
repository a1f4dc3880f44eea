import type { UiLang } from '@tovrane/i18n'
import {
  AUTH_PATHS,
  AuthCodeResponseSchema,
  boundedText,
  ClientLangSchema,
  HttpErrorSchema,
  MeResponseSchema,
  type AuthCodeResponse,
  type DeviceInfo,
  type MeResponse,
} from '@tovrane/protocol'
import { z } from 'zod'
import { bodyJson, neverSent } from '../net'
import { startDeadline } from './deadline'

export const AUTH_CALL_TIMEOUT_MS = 10_000
/** An answer that is not waited for has spent the refresh token all the same, and too many of them end the session. */
export const RENEWAL_TIMEOUT_MS = 30_000

export type Fetch = (address: string, init?: RequestInit) => Promise<Response>

export type AuthCallResult<T> =
  /** `serverNow` is the server's clock at the answer (epoch ms), when it said so. */
  | { ok: true; value: T; serverNow?: number }
  /**
   * The server's own word, or "rate_limited", "unreadable" or "offline". Without a status no answer came at all; `unsent`
   * when the request itself cannot have reached the server either.
   */
  | { ok: false; error: string; status: number | null; retryAfterSec?: number; unsent?: true }

/**
 * New tokens as the app reads them: a server that changes a field which the session doesn't need must never sign the
 * app out.
 */
export const TokensAnswerSchema = z.object({
  accessToken: boundedText(1),
  /** On the server's clock. */
  accessExpiresAt: z.string().refine((text) => !Number.isNaN(Date.parse(text))),
  refreshToken: boundedText(1),
  user: z.object({
    id: boundedText(1, 64),
    email: z.string().catch(''),
    locale: ClientLangSchema,
  }),
})
export type TokensAnswer = z.infer<typeof TokensAnswerSchema>

/** The sign-in calls. None of them rejects. */
export interface AuthApi {
  requestCode(body: { email: string; locale: UiLang }): Promise<AuthCallResult<AuthCodeResponse>>
  verify(body: {
    email: string
    code: string
    device: DeviceInfo
    consent?: true
  }): Promise<AuthCallResult<TokensAnswer>>
  /** `givenUp` ends it early: it may have reached the server all the same. */
  refresh(body: { refreshToken: string; appVersion: string }, givenUp?: AbortSignal): Promise<AuthCallResult<TokensAnswer>>
  logout(body: { refreshToken: string }): Promise<AuthCallResult<null>>
  me(accessToken: string): Promise<AuthCallResult<MeResponse>>
}

interface Call<T> {
  path: string
  answer: z.ZodType<T>
  body?: object
  token?: string
  /** What an answer that doesn't read is called. */
  unread?: 'unreadable' | 'offline'
  limitMs?: number
  givenUp?: AbortSignal | undefined
}

const AnyBody = z.unknown().transform(() => null)

const NEVER_REACHED = { ok: false, error: 'offline', status: null, unsent: true } as const
const NETWORK_LOGIN_REQUIRED = 511

/** The network of a hotel or a company answers in the server's place until the person has signed in there. */
function isLoginPage({ ok, status, headers }: Response): boolean {
  return status === NETWORK_LOGIN_REQUIRED || (ok && headers.get('content-type')?.startsWith('text/html') === true)
}

export function createAuthApi(
  base: string,
  fetch: Fetch,
  { timeoutMs = AUTH_CALL_TIMEOUT_MS, renewalTimeoutMs = RENEWAL_TIMEOUT_MS } = {},
): AuthApi {
  const root = base.replace(/\/+$/, '')

  async function call<T>({ path, answer, body, token, unread = 'offline', limitMs = timeoutMs, givenUp }: Call<T>): Promise<AuthCallResult<T>> {
    const deadline = startDeadline(limitMs, givenUp)
    try {
      const response = await fetch(root + path, {
        method: body ? 'POST' : 'GET',
        headers: {
          ...(body && { 'content-type': 'application/json' }),
          ...(token !== undefined && { authorization: `Bearer ${token}` }),
        },
        body: body ? JSON.stringify(body) : null,
        redirect: 'error',
        signal: deadline.signal,
      })
      const { status } = response
      const json = await bodyJson(response)
      if (isLoginPage(response)) return NEVER_REACHED
      if (!response.ok) return refusal(json, status, response.headers)
      const read = answer.safeParse(json)
      if (!read.success) return { ok: false, error: unread, status }
      const serverNow = Date.parse(response.headers.get('date') ?? '')
      return { ok: true, value: read.data, ...(!Number.isNaN(serverNow) && { serverNow }) }
    } catch (error) {
      return neverSent(error) ? NEVER_REACHED : { ok: false, error: 'offline', status: null }
    } finally {
      deadline.clear()
    }
  }

  return {
    requestCode: (body) => call({ path: AUTH_PATHS.code, answer: AuthCodeResponseSchema, body }),
    verify: (body) => call({ path: AUTH_PATHS.verify, answer: TokensAnswerSchema, body, unread: 'unreadable' }),
    refresh: (body, givenUp) =>
      call({ path: AUTH_PATHS.refresh, answer: TokensAnswerSchema, body, unread: 'unreadable', limitMs: renewalTimeoutMs, givenUp }),
    logout: (body) => call({ path: AUTH_PATHS.logout, answer: AnyBody, body }),
    me: (token) => call({ path: AUTH_PATHS.me, answer: MeResponseSchema, token }),
  }
}

function refusal(json: unknown, status: number, headers: Headers): AuthCallResult<never> {
  const named = HttpErrorSchema.safeParse(json)
  if (named.success) return { ok: false, status, ...named.data }
  if (status !== 429) return { ok: false, error: 'offline', status }
  const retryAfterSec = retryAfterHeader(headers.get('retry-after'))
  return { ok: false, error: 'rate_limited', status, ...(retryAfterSec !== null && { retryAfterSec }) }
}

/** Whole seconds only; an HTTP date would need the device's clock to be right. */
function retryAfterHeader(header: string | null): number | null {
  const digits = header?.trim() ?? ''
  return /^\d{1,6}$/.test(digits) ? Number(digits) : null
}
