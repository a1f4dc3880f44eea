import { ACCOUNT_DELETE_CONFIRM, ACCOUNT_PATHS } from '@tovrane/protocol'
import type { DeleteAccountError, DeleteAccountResult } from '../../shared/account'
import { neverSent } from '../net'
import type { AuthFetch } from './auth-fetch'
import type { AuthSession } from './session'

/** The server stops a renewal of the plan first, which takes the payment service its time. */
const DELETE_TIMEOUT_MS = 30_000

interface DeletionDeps {
  authFetch: AuthFetch
  session: Pick<AuthSession, 'epoch' | 'accessToken' | 'noteDeletion' | 'check' | 'endLocally'>
}

const DELETED: DeleteAccountResult = { ok: true }
const refused = (error: DeleteAccountError): DeleteAccountResult => ({ ok: false, error })

/**
 * Deletes the account on the server and then signs out here. While it is under way the person may sign out, and another
 * may sign in: whatever comes back then is answered and touches nobody.
 */
export async function requestAccountDeletion({ authFetch, session }: DeletionDeps): Promise<DeleteAccountResult> {
  const { epoch } = session
  if ((await session.accessToken()) === null) {
    const stillIn = session.epoch === epoch
    console.warn(stillIn ? '[account] delete: no connection' : '[account] delete: signed out: nothing sent')
    return refused(stillIn ? 'unsent' : 'signedOut')
  }
  const mayBeGone = session.noteDeletion(true)
  const request = {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ confirm: ACCOUNT_DELETE_CONFIRM }),
  }
  let unsent = false
  const answer = await authFetch(ACCOUNT_PATHS.delete, request, { timeoutMs: DELETE_TIMEOUT_MS }).catch((error: unknown) => {
    unsent = neverSent(error)
    return null
  })
  if (unsent && session.epoch === epoch) {
    console.warn('[account] delete: no connection')
    session.noteDeletion(mayBeGone)
    return refused('unsent')
  }
  if (!answer) return checkSession(session, epoch, 'no answer')
  await answer.body?.cancel().catch(() => {})
  // The first request may have done it: behind a proxy one whose answer was lost is sent again.
  if (answer.status === 401) return checkSession(session, epoch, 'refused')
  if (answer.status !== 204) {
    console.warn(`[account] delete failed: status ${answer.status}`)
    if (!answer.ok && session.epoch === epoch) session.noteDeletion(false)
    return refused('failed')
  }
  console.info('[account] deleted: signed out')
  if (session.epoch === epoch) session.endLocally()
  return DELETED
}

/** Nobody knows whether the account is gone: only a server that no longer knows its session says so. */
async function checkSession(session: DeletionDeps['session'], epoch: number, why: 'no answer' | 'refused'): Promise<DeleteAccountResult> {
  const outcome = session.epoch === epoch ? await session.check() : 'unknown'
  if (outcome === 'ended') {
    console.info(`[account] delete: ${why}: the session is gone: deleted`)
    return DELETED
  }
  if (session.epoch !== epoch) {
    console.warn(`[account] delete: ${why}: signed out meanwhile`)
    return refused('signedOut')
  }
  if (outcome === 'renewed') {
    console.warn(`[account] delete: ${why}: the account is still there`)
    session.noteDeletion(false)
    return refused('failed')
  }
  console.warn(`[account] delete: ${why}`)
  return refused('offline')
}
