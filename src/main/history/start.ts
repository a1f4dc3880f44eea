import { randomUUID } from 'node:crypto'
import { questionReturned } from '../../shared/ask-messages'
import type { HistorySnapshot } from '../../shared/history'
import {
  clearHistory,
  historyState,
  readConversation,
  readEarlierEntries,
  readMoreHistory,
  removeConversation,
} from '../../shared/history-messages'
import type { AuthFetch, SignInWatch } from '../auth'
import { after } from '../clock'
import { stopAll } from '../events'
import type { HomeHandle } from '../home'
import { answerPage } from '../messages'
import type { ProtocolClient } from '../net'
import type { Questions } from '../questions'
import { registerTestHook } from '../run'
import type { VoiceHandle } from '../voice'
import { feedHistory } from './feed'
import { PersonHistory } from './person-history'
import { NOTHING_STORED, storedConversations, type StoredConversations } from './stored-conversations'

/** How soon a server that has failed is asked again, while the person looks at Home. */
const RETRY_MS = 10_000

interface HistoryDeps {
  client: Pick<ProtocolClient, 'on'> | null
  home: Pick<HomeHandle, 'shown' | 'onOpened' | 'sendToPage'>
  signIn: SignInWatch
  /** None in a run whose sign-in the server does not know: it has the session's conversations only. */
  authFetch: AuthFetch | null
  questions: Pick<Questions, 'onChange'>
  onTurnEnd: VoiceHandle['onTurnEnd']
}

/**
 * Keeps the conversations of whoever is signed in, and answers Home's questions about them. Each person has a history of
 * their own, which is dropped as they leave: whatever still arrives for it reaches nobody.
 */
export function startHistory({ client, home, signIn, authFetch, questions, onTurnEnd }: HistoryDeps): { stop(): void } {
  let history = begin()
  let stopRetry = () => {}

  function begin(): PersonHistory {
    const own: PersonHistory = new PersonHistory({
      stored: storedFor(() => own === history),
      now: Date.now,
      elapsed: () => performance.now(),
      newId: randomUUID,
      changed: push,
    })
    return own
  }

  /** Nothing that one person began goes on in the name of the next. */
  function storedFor(isStillHere: () => boolean): StoredConversations {
    if (!authFetch || !signIn.signedIn()) return NOTHING_STORED
    return storedConversations(async (...request) => {
      if (!isStillHere()) throw new Error('this person has left')
      return authFetch(...request)
    })
  }

  function push(): void {
    home.sendToPage(historyState.changed, history.snapshot())
  }

  async function refresh() {
    await history.refresh()
    stopRetry()
    if (home.shown() && !history.isSettled) stopRetry = after(RETRY_MS, refresh)
  }

  /** Null when the person has left before the answer came. */
  async function ofSamePerson<T>(ask: (asked: PersonHistory) => Promise<T>): Promise<T | null> {
    const asked = history
    const answer = await ask(asked)
    return asked === history ? answer : null
  }

  async function snapshotOnce(done: (asked: PersonHistory) => Promise<boolean>, failure: string): Promise<HistorySnapshot | null> {
    if (await ofSamePerson(done)) return history.snapshot()
    console.warn(`[history] ${failure}`)
    return null
  }

  const stops = [
    questions.onChange((question) => {
      if (question.stage === 'leaving' && question.from === 'home') history.onAsking(question)
      if (question.stage === 'sent') history.onAskSent(question)
    }),
    client?.on('sent', (message) => {
      // Of no turn, but of the walkthrough.
      if (message.type === 'cancel' && message.turnId === undefined) history.log.onWalkLeft()
    }),
    client?.on('message', (message) => history.onServerMessage(message)),
    client?.on('status', (status) => {
      // Another computer may have asked meanwhile.
      if (status === 'online') void refresh()
      else history.log.onWalkLeft()
    }),
    onTurnEnd((turnId) => {
      const back = history.log.takeBack(turnId)
      if (!back) return history.log.onTurnEnd(turnId)
      // Before the conversation that it may have opened goes: what was typed there since goes along.
      home.sendToPage(questionReturned, { ...back, to: history.snapshot().conversations[0]?.id ?? '' })
      push()
    }),
    signIn.onChange(() => {
      history = begin()
      push()
      void refresh()
    }),
    home.onOpened(() => void refresh()),
    answerPage(historyState, () => history.snapshot()),
    answerPage(readMoreHistory, async () => {
      await history.more()
      return history.snapshot()
    }),
    answerPage(readConversation, (id) => ofSamePerson((asked) => asked.conversation(id))),
    answerPage(readEarlierEntries, (id) => ofSamePerson((asked) => asked.earlier(id))),
    answerPage(removeConversation, (id) =>
      snapshotOnce((asked) => asked.remove(id), 'remove: the conversation was not deleted'),
    ),
    answerPage(clearHistory, () => snapshotOnce((asked) => asked.clear(), 'clear: the stored history was not emptied')),
    () => stopRetry(),
  ]
  registerTestHook('historyFeed', (input) => feedHistory(history, input))
  registerTestHook('historyRefresh', () => history.refresh())

  return { stop: () => stopAll(stops) }
}
