import type { UiLang } from '@tovrane/i18n'
import { EmailSchema, LoginCodeSchema, type DeviceInfo } from '@tovrane/protocol'
import type { RequestCodeResult, VerifyResult } from '../../shared/account'
import { createEmitter, type Emitter, type Listener } from '../events'
import { RENEWAL_TIMEOUT_MS, type AuthApi, type TokensAnswer } from './api'
import { RenewalPacing, type Failures } from './retry'
import { requestCodeFailure, verifyFailure } from './sign-in-failure'
import type { StoredSession, TokenStore } from './token-store'

export type SignInState =
  | { kind: 'signedOut' }
  | { kind: 'codeSent'; email: string; resendAt: number }
  | { kind: 'signedIn'; email: string; userId: string }

const CACHE_MARGIN_MS = 60_000
/** The longest token life that the server's clock is believed for: 15 minutes, and one of slack. */
const MAX_ACCESS_LIFETIME_MS = 960_000
const FRESH_TOKEN_MS = 60_000
/** Whoever asked for a deletion longer ago is signed out for another reason. */
const DELETION_MS = 86_400_000
/** An unreadable answer has spent the refresh token, and the next one will hardly read better: as after so many lost ones. */
const UNREADABLE_STREAK = 2

interface AccessToken {
  token: string
  /** Both as `elapsed` counts. */
  expiresAt: number
  issuedAt: number
  /** The streak that its renewal ended; a refusal of the fresh token brings it back. */
  failuresBefore: Failures
}

/** The answer of whoever stands before a server that took the request and gave no answer in time. */
const GATEWAY_TIMEOUTS = [504, 524]

interface Flight {
  renewal: Promise<Renewal>
  began: number
  giveUp: AbortController
}

/** What the server said of the session: renewed, ended, or nothing that can be relied on. */
type Renewal = { outcome: 'renewed'; token: string } | { outcome: 'ended' | 'unknown' }

export interface AuthSessionDeps {
  api: AuthApi
  store: TokenStore
  /** May fail. */
  device(): Promise<DeviceInfo>
  locale(): UiLang
  appVersion: string
  /** The wall clock, epoch ms, for times that people or the server are told. */
  now(): number
  /** Ms on a clock that nobody sets, for all that lasts. It goes on while the machine sleeps. */
  elapsed(): number
  log(line: string): void
}

/**
 * The one sign-in session: who is signed in, and the tokens that prove it.
 *
 * Everything awaited here carries the epoch it began under. Asking for another code, changing the address, signing in
 * and signing out each start a new one, and an answer that arrives under an older epoch changes nothing.
 */
export class AuthSession {
  readonly #deps: AuthSessionDeps
  readonly #pacing: RenewalPacing
  readonly #changed: Emitter<[SignInState]>
  readonly #renewed: Emitter<[]>
  readonly #deleted: Emitter<[]>
  #state: SignInState = { kind: 'signedOut' }
  #saved: StoredSession | null = null
  #access: AccessToken | null = null
  #flight: Flight | null = null
  #epoch = 0
  #remember = true
  #memoryOnlyLogged = false

  constructor(deps: AuthSessionDeps) {
    this.#deps = deps
    this.#pacing = new RenewalPacing(deps.elapsed, () => void this.accessToken())
    const onThrow = () => deps.log('[auth] a listener of the session failed')
    this.#changed = createEmitter({ onThrow })
    this.#renewed = createEmitter({ onThrow })
    this.#deleted = createEmitter({ onThrow })
  }

  get state(): SignInState {
    return this.#state
  }

  /** Moves on with every sign-in and sign-out: whoever awaits an answer for a person compares it before acting. */
  get epoch(): number {
    return this.#epoch
  }

  onChanged(listener: Listener<[SignInState]>): () => void {
    return this.#changed.on(listener)
  }

  /** Hears every successful renewal of the access token. */
  onRenewed(listener: Listener<[]>): () => void {
    return this.#renewed.on(listener)
  }

  /** Hears a session end for good whose person had asked for their account to be deleted. */
  onDeleted(listener: Listener<[]>): () => void {
    return this.#deleted.on(listener)
  }

  /** Signs in from the saved session, if there is one. Sends nothing. */
  start(): void {
    this.#saved = this.#deps.store.load()
    if (this.#saved) this.#setState({ kind: 'signedIn', email: this.#saved.email, userId: this.#saved.userId })
  }

  async requestCode(typed: string): Promise<RequestCodeResult> {
    if (this.#state.kind === 'signedIn') return { ok: false, error: 'email_unavailable' }
    const read = EmailSchema.safeParse(typed)
    if (!read.success) return { ok: false, error: 'invalid_email' }
    const email = read.data
    const epoch = ++this.#epoch
    const answer = await this.#deps.api.requestCode({ email, locale: this.#deps.locale() })
    if (!answer.ok) return requestCodeFailure(answer, this.#deps.now())
    const resendAt = this.#deps.now() + answer.value.resendAfterSec * 1_000
    if (epoch === this.#epoch) this.#setState({ kind: 'codeSent', email, resendAt })
    return { ok: true, resendAt }
  }

  async verify(code: string, remember = true, consent = false): Promise<VerifyResult> {
    if (this.#state.kind !== 'codeSent') return { ok: false, error: 'code_expired' }
    if (!LoginCodeSchema.safeParse(code).success) return { ok: false, error: 'invalid_code' }
    const { email } = this.#state
    const epoch = this.#epoch
    let device: DeviceInfo
    try {
      device = await this.#deps.device()
    } catch {
      this.#deps.log('[auth] cannot read this device')
      return { ok: false, error: 'offline' }
    }
    if (epoch !== this.#epoch) return { ok: false, error: 'code_expired' }
    const answer = await this.#deps.api.verify({ email, code, device, ...(consent && { consent }) })
    // The person has turned to another address, or left: these tokens are nobody's.
    if (epoch !== this.#epoch) return { ok: false, error: 'code_expired' }
    if (!answer.ok) return { ok: false, error: verifyFailure(answer.error) }
    this.#epoch++
    this.#remember = remember
    this.#deps.log(remember ? '[auth] signed in' : '[auth] signed in until quit')
    this.#keep(answer, email)
    return { ok: true }
  }

  /** Drops a pending code, so that another address can be typed. */
  changeEmail(): void {
    if (this.#state.kind !== 'codeSent') return
    this.#epoch++
    this.#setState({ kind: 'signedOut' })
  }

  /** A good access token, renewed when needed; null when signed out, or when none can be had now. */
  async accessToken(): Promise<string | null> {
    if (this.#access && this.#access.expiresAt - this.#deps.elapsed() > CACHE_MARGIN_MS) return this.#access.token
    const renewal = await this.#renew()
    return renewal.outcome === 'renewed' ? renewal.token : null
  }

  /** Asks the server, with a renewal, whether it still knows this session. */
  async check(): Promise<Renewal['outcome']> {
    this.#access = null
    // The server closes the connection of a deleted account, and the refused token may have begun a pause.
    this.#pacing.hurry()
    return (await this.#renew()).outcome
  }

  /**
   * The account is about to be deleted, or stays after all. Kept with the session, since the server may be done long after
   * anybody waits for its answer, even after a restart. Answers whether an earlier one is noted.
   */
  noteDeletion(asked: boolean): boolean {
    if (!this.#saved) return false
    const { deletionAskedAt } = this.#saved
    this.#saved = { ...this.#saved, deletionAskedAt: asked ? this.#deps.now() : undefined }
    this.#deps.store.save(this.#saved, this.#remember)
    return deletionAskedAt !== undefined
  }

  /** The server refused this token. One that was renewed since stays. */
  invalidateAccess(refused: string): void {
    const access = this.#access
    if (access?.token !== refused) return
    this.#access = null
    // Renewals work and yet their tokens are refused: without a pause every reconnect attempt would renew.
    if (this.#deps.elapsed() - access.issuedAt < FRESH_TOKEN_MS) {
      this.#pacing.failed({ kind: 'answered', after: access.failuresBefore })
    }
  }

  /** Somebody waits for the connection, or may have a better one by now: a pause or a slow renewal ends for a new try. */
  hurry(): void {
    this.#pacing.hurry()
    const flight = this.#flight
    if (!flight) return
    const left = flight.began + this.#pacing.patience - this.#deps.elapsed()
    if (left < RENEWAL_TIMEOUT_MS) setTimeout(() => flight === this.#flight && flight.giveUp.abort(), left).unref()
  }

  /** A reconnect attempt wants a token now. True when that started a renewal. */
  nudge(): boolean {
    return this.#pacing.nudge()
  }

  /** While the server asks the app to wait: when the next renewal goes out. */
  serverWaitUntil(): number | null {
    const left = this.#pacing.askedWait()
    return left === null ? null : this.#deps.now() + left
  }

  /** Signs out here at once, then tells the server as well as it can. */
  async signOut(): Promise<void> {
    const saved = this.#saved
    this.#end()
    if (saved) await this.#deps.api.logout({ refreshToken: saved.refreshToken })
  }

  /** The server knows this session no more. */
  endLocally(): void {
    const askedAt = this.#saved?.deletionAskedAt
    if (askedAt !== undefined && this.#deps.now() - askedAt < DELETION_MS) this.#deleted.emit()
    this.#end()
  }

  #end(): void {
    this.#epoch++
    this.#saved = null
    this.#access = null
    this.#flight = null
    this.#pacing.reset()
    this.#deps.store.clear()
    this.#setState({ kind: 'signedOut' })
  }

  stop(): void {
    this.#pacing.stop()
    this.#changed.clear()
    this.#renewed.clear()
    this.#deleted.clear()
  }

  /** The one renewal under way, a new one, or nothing while a failed one is paced. Never rejects. */
  #renew(): Promise<Renewal> {
    if (this.#flight) return this.#flight.renewal
    if (!this.#saved || this.#pacing.waiting) return Promise.resolve({ outcome: 'unknown' })
    const epoch = this.#epoch
    const giveUp = new AbortController()
    const renewal = this.#askForTokens(this.#saved, giveUp.signal).catch((): Renewal => {
      this.#deps.log('[auth] refresh failed')
      if (epoch === this.#epoch) {
        this.#flight = null
        this.#pacing.failed({ kind: 'answered' })
      }
      return { outcome: 'unknown' }
    })
    this.#flight = { renewal, began: this.#deps.elapsed(), giveUp }
    return renewal
  }

  async #askForTokens({ refreshToken, email }: StoredSession, givenUp: AbortSignal): Promise<Renewal> {
    const { api, appVersion, elapsed, log } = this.#deps
    const epoch = this.#epoch
    const began = elapsed()
    const answer = await api.refresh({ refreshToken, appVersion }, givenUp)
    if (epoch !== this.#epoch) return { outcome: 'unknown' }
    this.#flight = null
    if (answer.ok) {
      this.#keep(answer, email)
      this.#renewed.emit()
      return { outcome: 'renewed', token: answer.value.accessToken }
    }
    const { error, status, retryAfterSec, unsent = false } = answer
    if (error === 'invalid_token') {
      log('[auth] the server ended this session: signed out')
      this.endLocally()
      return { outcome: 'ended' }
    }
    if (error === 'unreadable') {
      log('[auth] refresh answered, but the answer could not be read')
      const { failures } = this.#pacing
      this.#pacing.failed({ kind: 'lost', after: { ...failures, lost: Math.max(failures.lost, UNREADABLE_STREAK) } })
    } else if (status === null || GATEWAY_TIMEOUTS.includes(status)) {
      log('[auth] refresh failed: no answer')
      if (givenUp.aborted) {
        this.#pacing.gaveUp()
        return this.#renew()
      }
      this.#pacing.failed({ kind: unsent ? 'unsent' : 'lost', took: elapsed() - began })
    } else {
      log(`[auth] refresh failed: status ${status}`)
      const asked = error === 'rate_limited'
      this.#pacing.failed({ kind: 'answered', asked, ...(asked && { retryAfterSec }) })
    }
    return { outcome: 'unknown' }
  }

  #keep({ value, serverNow }: { value: TokensAnswer; serverNow?: number }, knownEmail: string): void {
    const { store, now, elapsed, log } = this.#deps
    const { accessToken: token, refreshToken, user } = value
    const saved = { ...this.#saved, refreshToken, email: user.email || knownEmail, userId: user.id }
    this.#saved = saved
    this.#access = {
      token,
      expiresAt: elapsed() + lifeLeft(Date.parse(value.accessExpiresAt), serverNow, now()),
      issuedAt: elapsed(),
      failuresBefore: this.#pacing.failures,
    }
    this.#pacing.reset()
    store.save(saved, this.#remember)
    if (this.#remember && !store.persistent && !this.#memoryOnlyLogged) {
      this.#memoryOnlyLogged = true
      log('[auth] no encryption on this system: the session lasts until quit')
    }
    this.#setState({ kind: 'signedIn', email: saved.email, userId: saved.userId })
  }

  #setState(next: SignInState): void {
    if (JSON.stringify(next) === JSON.stringify(this.#state)) return
    this.#state = next
    this.#changed.emit(next)
  }
}

/** How long a token lasts from now on. This device's clock may be hours off the server's. */
function lifeLeft(stated: number, serverNow: number | undefined, now: number): number {
  const life = serverNow === undefined ? 0 : stated - serverNow
  return life > 0 && life <= MAX_ACCESS_LIFETIME_MS ? life : stated - now
}
