import { expect, test } from 'vitest'
import type { ConversationView } from '../../shared/history'
import { PersonHistory } from './person-history'
import { ask } from './session.fixture'
import type { StoredConversations } from './stored-conversations'

const idOf = (n: number) => `00000000-0000-4000-8000-00000000000${n}`
const summary = (n: number, updatedAt = n) => ({ id: idOf(n), title: `Stored ${n}`, appName: 'Notes', lang: 'en' as const, startedAt: 0, updatedAt })
const listOf = (...numbers: number[]) => ({ conversations: numbers.map((n) => summary(n)) })

/** A history whose server answers when the test says so, and with what it says. */
function start() {
  const asked: { what: string; answer(value: unknown): void }[] = []
  const answerLater =
    (what: string) =>
    (...details: unknown[]): Promise<never> =>
      new Promise((resolve) => {
        asked.push({ what: [what, ...details.filter((detail) => detail !== undefined)].join(' '), answer: resolve as () => void })
      })
  const stored: StoredConversations = {
    list: answerLater('list'),
    open: answerLater('open'),
    remove: answerLater('remove'),
    removeAll: answerLater('remove all'),
  }
  let ids = 0
  const clock = { now: 100 }
  const history = new PersonHistory({ stored, now: () => 100, elapsed: () => clock.now, newId: () => `session ${++ids}`, changed() {} })
  return {
    history,
    clock,
    /** Answers the oldest request of a kind that waits. */
    async answer(what: string, value: unknown) {
      await new Promise((resolve) => setImmediate(resolve))
      const at = asked.findIndex((one) => one.what === what)
      if (at < 0) throw new Error(`nobody asked "${what}" but ${asked.map((one) => one.what).join(', ')}`)
      asked.splice(at, 1)[0]?.answer(value)
      await new Promise((resolve) => setImmediate(resolve))
    },
    titles: () => history.snapshot().conversations.map(({ title }) => title),
    place: (turnId: number, n: number) => history.onServerMessage({ type: 'conversation', turnId, conversationId: idOf(n) }),
  }
}

/** A page of a stored conversation's entries, told by the turns of its questions. */
const entries = (n: number, turns: number[], before?: string, text: (turnId: number) => string = () => '') => ({
  view: { ...summary(n), entries: turns.map((turnId) => ({ kind: 'user', turnId, text: text(turnId), mode: 'guide' })), earlier: before !== undefined },
  before,
})
/** One with questions of this session. */
const asked = (n: number, ...turns: number[]) => entries(n, turns, undefined, (turnId) => `Question ${turnId}`)
const turnsOf = (view: ConversationView | null) => view?.entries.map(({ turnId }) => turnId)

test('of several readings of the list the last one counts, whichever is answered first', async () => {
  const { history, answer, titles } = start()
  void history.refresh()
  void history.refresh()
  expect(history.snapshot()).toEqual({ conversations: [], unread: true })
  await answer('list', listOf(1))
  expect(history.isSettled).toBe(false)
  await answer('list', listOf(2))
  expect(titles()).toEqual(['Stored 2'])
})

test('what is asked now is the newest, also by a clock that is slow', async () => {
  const { history, answer, titles } = start()
  void history.refresh()
  await answer('list', { conversations: [summary(1, 900)] })
  history.onAskSent(ask(1))
  expect(titles()).toEqual(['Question 1', 'Stored 1'])
})

test('a stored copy is never listed beside its original, told by its turns or else by its looks', async () => {
  const { history, answer, titles, place } = start()
  history.onAskSent(ask(1, 'Stored 1'))
  void history.refresh()
  await answer('list', { conversations: [{ ...summary(1), startedAt: 60_100 }, { ...summary(3), title: 'Stored 1', startedAt: 60_101 }, summary(2)] })
  expect(titles()).toEqual(['Stored 1', 'Stored 1', 'Stored 2'])
  place(1, 2)
  expect(history.snapshot().conversations.map(({ id }) => id)).toEqual(['session 1', idOf(3), idOf(1)])
})

test('a conversation goes with all its copies, also with one that the server has made meanwhile', async () => {
  const { history, answer, titles, place } = start()
  for (const turnId of [1, 2, 3]) history.onAskSent(ask(turnId))
  place(1, 1)
  const removed = history.remove('session 1')
  place(2, 2)
  await answer(`open ${idOf(1)}`, asked(1, 1))
  await answer(`remove ${idOf(1)}`, true)
  expect(titles()).toEqual(['Question 1'])
  await answer(`open ${idOf(2)}`, asked(2, 2))
  await answer(`remove ${idOf(2)}`, true)
  expect([await removed, titles()]).toEqual([true, []])
  place(3, 3)
  await answer(`open ${idOf(3)}`, asked(3, 3))
  await answer(`remove ${idOf(3)}`, false)
  // The person was told that it is gone.
  void history.refresh()
  await answer('list', listOf(3))
  expect([titles(), history.isSettled]).toEqual([[], false])
  await answer(`open ${idOf(3)}`, asked(3, 3))
  await answer(`remove ${idOf(3)}`, true)
  expect(history.isSettled).toBe(true)
})

test('a deleted conversation stays deleted, also one of which the server has not told, and however long it is', async () => {
  const { history, answer, titles } = start()
  for (const turnId of [1, 2]) history.onAskSent(ask(turnId))
  expect(await history.remove('session 1')).toBe(true)
  void history.refresh()
  await answer('list', { conversations: [{ ...summary(1), title: 'Question 1' }, summary(2)] })
  expect(titles()).toEqual(['Stored 2'])
  await answer(`open ${idOf(1)}`, { ...asked(1, 2), view: { ...asked(1, 2).view, earlier: true }, before: '2' })
  await answer(`open ${idOf(1)} 2`, asked(1, 1))
  await answer(`remove ${idOf(1)}`, true)
  expect(history.isSettled).toBe(true)
})

test('everything goes only once the server has said so, and without what was asked meanwhile', async () => {
  const { history, answer, titles } = start()
  history.onAskSent(ask(1))
  const failed = history.clear()
  expect(titles()).toEqual(['Question 1'])
  await answer('remove all', false)
  expect([await failed, titles()]).toEqual([false, ['Question 1']])
  const cleared = history.clear()
  history.onAskSent(ask(2))
  history.onAsking(ask(3))
  await answer('remove all', true)
  expect([await cleared, titles()]).toEqual([true, ['Question 2']])
  expect(turnsOf(await history.conversation(history.snapshot().conversations[0]?.id ?? ''))).toEqual([2, 2, 3])
})

test('a conversation whose copy the server keeps stays', async () => {
  const { history, answer, titles, place } = start()
  history.onAskSent(ask(1))
  place(1, 1)
  const removed = history.remove('session 1')
  await answer(`open ${idOf(1)}`, asked(1, 1))
  await answer(`remove ${idOf(1)}`, false)
  expect([await removed, titles()]).toEqual([false, ['Question 1']])
})

test('a deletion whose answer was lost shows at the next look', async () => {
  const { history, answer, titles } = start()
  void history.refresh()
  await answer('list', listOf(1))
  void history.conversation(idOf(1))
  await answer(`open ${idOf(1)}`, entries(1, [7]))
  void history.remove(idOf(1))
  await answer(`remove ${idOf(1)}`, false)
  expect(titles()).toEqual(['Stored 1'])
  void history.conversation(idOf(1))
  await answer(`open ${idOf(1)}`, 'gone')
  expect(titles()).toEqual([])
})

test('after everything was deleted nothing that was opened can be read on, and no list that was asked for before counts', async () => {
  const { history, answer, titles } = start()
  void history.refresh()
  await answer('list', { ...listOf(1), next: 'b' })
  const reading = history.conversation(idOf(1))
  await answer(`open ${idOf(1)}`, entries(1, [7], '7'))
  expect(turnsOf(await reading)).toEqual([7])
  void history.refresh()
  void history.more()
  const cleared = history.clear()
  await answer('remove all', true)
  await answer('list', listOf(1))
  await answer('list b', listOf(2))
  expect([await cleared, titles(), await history.earlier(idOf(1))]).toEqual([true, [], null])
})

test('earlier entries come before those that they were asked for, or not at all', async () => {
  const { history, answer } = start()
  const open = () => history.conversation(idOf(1))
  void history.refresh()
  await answer('list', listOf(1))
  void open()
  await answer(`open ${idOf(1)}`, entries(1, [5, 6], '5'))
  const earlier = [history.earlier(idOf(1)), history.earlier(idOf(1))]
  await answer(`open ${idOf(1)} 5`, entries(1, [3, 4], '3'))
  expect((await Promise.all(earlier)).map(turnsOf)).toEqual([[3, 4, 5, 6], [3, 4, 5, 6]])

  const late = history.earlier(idOf(1))
  void history.refresh()
  await answer('list', { conversations: [summary(1, 9)] })
  void open()
  await answer(`open ${idOf(1)}`, entries(1, [7, 8], '7'))
  await answer(`open ${idOf(1)} 3`, entries(1, [1, 2]))
  expect([turnsOf(await late), turnsOf(await open())]).toEqual([[7, 8], [7, 8]])
})

test('the same question asked again after a restart stands beside the old one', async () => {
  const { history, answer, place } = start()
  void history.refresh()
  await answer('list', listOf(1))
  void history.conversation(idOf(1))
  await answer(`open ${idOf(1)}`, asked(1, 1, 2))
  history.onAskSent(ask(1))
  place(1, 1)
  expect(turnsOf(await history.conversation('session 1'))).toEqual([1, 2, 1, 1])
})

test('two conversations of the session become one when the server has put both into one', async () => {
  const { history, clock, titles, place } = start()
  history.onAskSent(ask(1))
  place(1, 1)
  clock.now += 600_000
  history.onAskSent(ask(2))
  expect(titles()).toEqual(['Question 2', 'Question 1'])
  place(2, 1)
  expect(titles()).toEqual(['Question 1'])
  expect(turnsOf(await history.conversation('session 2'))).toEqual([1, 1, 2, 2])
})

test('what was read further up stays when a conversation has grown', async () => {
  const { history, answer } = start()
  void history.refresh()
  await answer('list', listOf(1))
  void history.conversation(idOf(1))
  await answer(`open ${idOf(1)}`, entries(1, [3, 4], '3'))
  void history.earlier(idOf(1))
  await answer(`open ${idOf(1)} 3`, entries(1, [1, 2]))
  void history.refresh()
  await answer('list', { conversations: [summary(1, 9)] })
  const grown = history.conversation(idOf(1))
  await answer(`open ${idOf(1)}`, entries(1, [4, 5], '4'))
  expect([turnsOf(await grown), (await grown)?.earlier]).toEqual([[1, 2, 3, 4, 5], false])
})

test('an old conversation that the server goes on with shows as one with the new question, and is never deleted unseen', async () => {
  const { history, answer, titles, place } = start()
  const old = entries(1, [1, 2], undefined, (turnId) => (turnId === 2 ? 'Question 2' : 'Of old'))
  void history.refresh()
  await answer('list', listOf(1))
  history.onAskSent(ask(2))
  place(2, 1)
  expect(titles()).toEqual(['Stored 1'])

  const removed = history.remove('session 1')
  await answer(`open ${idOf(1)}`, old)
  expect(await removed).toBe(false)
  expect(turnsOf(await history.conversation('session 1'))).toEqual([1, 2, 2])
  const removedSeen = history.remove('session 1')
  await answer(`remove ${idOf(1)}`, true)
  expect([await removedSeen, titles()]).toEqual([true, []])
})

test.each([
  ['something else', [2, 1]],
  ['the same', [1, 1]],
])('an old conversation with %s stays when the server says too late that it went on with it for a deleted question', async (_, turns) => {
  const { history, answer, titles, place } = start()
  void history.refresh()
  await answer('list', listOf(1))
  history.onAskSent(ask(1))
  expect(await history.remove('session 1')).toBe(true)
  place(1, 1)
  await answer(`open ${idOf(1)}`, entries(1, turns, undefined, (turnId) => (turnId === 1 ? 'Question 1' : 'Of old')))
  expect([titles(), history.isSettled]).toEqual([['Stored 1'], true])
})

test('an old conversation is not taken for that of a question which was asked since in the same words', async () => {
  const { history, answer, titles } = start()
  const old = { conversations: [{ ...summary(1), title: 'Question 1' }] }
  void history.refresh()
  await answer('list', old)
  history.onAskSent(ask(1))
  void history.refresh()
  await answer('list', old)
  expect(titles()).toEqual(['Question 1', 'Question 1'])
  expect(await history.remove('session 1')).toBe(true)
  expect([titles(), history.isSettled]).toEqual([['Question 1'], true])
})
