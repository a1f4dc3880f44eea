import type { ServerMessage } from '@tovrane/protocol'
import { expect, test } from 'vitest'
import { ConversationLog } from './conversation-log'
import { ask, guideEnd, say, step, verdict } from './session.fixture'

function start() {
  let ids = 0
  const clock = { now: 0, changes: 0 }
  const log = new ConversationLog({
    // Somebody sets the clock back all the time.
    now: () => 1e12 - clock.now,
    latestChange: () => 0,
    elapsed: () => clock.now,
    newId: () => `c${++ids}`,
    changed: () => void clock.changes++,
  })
  const hear = (...messages: ServerMessage[]) => {
    for (const message of messages) log.onServerMessage(message)
  }
  /** The answers of a conversation, as a person would read them. */
  const answers = (id = 'c1') =>
    log.conversation(id)?.entries.flatMap((entry) => {
      if (entry.kind === 'user') return []
      const steps = entry.steps.map(({ text, status }) => `${text}: ${status}`)
      return [[entry.text, ...steps, ...(entry.ended ? [entry.ended] : [])].join(' | ')]
    })
  return { log, clock, hear, answers }
}

test('a question joins the conversation for ten minutes, and only so much is kept', () => {
  const { log, clock } = start()
  log.onAskSent(ask(1, ` ${'a'.repeat(79)}😀 `))
  clock.now += 599_999
  log.onAskSent(ask(2))
  clock.now += 600_000
  log.onAskSent(ask(3))
  expect(log.summaries.map(({ title }) => title)).toEqual(['Question 3', 'a'.repeat(79)])

  for (let turnId = 4; turnId <= 1003; turnId++) log.onAskSent(ask(turnId))
  const { title, entries = [] } = log.conversation('c2') ?? {}
  expect([title, entries.length, entries[0]]).toMatchObject(['Question 3', 2000, { kind: 'user', turnId: 4 }])

  for (let turnId = 1004; turnId <= 1053; turnId++) {
    clock.now += 600_000
    log.onAskSent(ask(turnId))
  }
  expect(log.summaries).toHaveLength(50)
  expect(log.conversation('c2')).toBeNull()
})

test('a typed question shows before it is written, in the conversation where it then stays', () => {
  const { log } = start()
  const questions = () => log.summaries.flatMap(({ id }) => log.conversation(id)?.entries.flatMap((entry) => (entry.kind === 'user' ? [`${id} ${entry.text}`] : [])))
  log.onAsking(ask(1))
  expect(questions()).toEqual(['c1 Question 1'])
  log.onAskSent(ask(1))
  log.onAsking(ask(2))
  expect(log.takeBack(1)).toBeNull()
  // A newer one cuts it short.
  log.onAsking(ask(3))
  expect(log.takeBack(2)).toBeNull()
  expect(questions()).toEqual(['c1 Question 1', 'c1 Question 2', 'c1 Question 3'])
  expect(log.takeBack(3)).toEqual({ text: 'Question 3', from: 'c1' })
  expect(questions()).toEqual(['c1 Question 1', 'c1 Question 2'])
  expect(log.summaries[0]).toMatchObject({ appName: 'Notes' })
})

test.each<[string, ServerMessage[], string]>([
  ['sentences by their index', [say(1, 2, 'c'), say(1, 0, ' a '), say(1, 1, 'x'), say(1, 1, 'b')], 'a b c'],
  ['no filler and no silence', [say(1, 0, 'Let me see.', true), say(1, 1, ' ')], ''],
  ['no more than fits', [say(1, 0, 'a'.repeat(3999)), say(1, 1, 'b'), say(1, 2, 'c')], `${'a'.repeat(3999)} `],
  ['steps, the last one current', [step(1, 0), step(1, 1), step(1, 3)], ' | Step 0: done | Step 1: done | Step 3: current'],
  ['a step again under another name', [step(1, 0), step(1, 0, 'Again', 'b'), verdict(1, 's0'), verdict(1, 'b')], ' | Again: done'],
  ['the next sentence for a step without words', [step(1, 0, ' '), say(1, 0, 'Press Save.'), say(1, 1, 'Now.')], 'Press Save. Now. | Press Save.: current'],
  ['what is said after a click behind the rest', [step(1, 0), say(1, 0, 'a'), verdict(2, 's0', 'not_done'), say(2, 0, 'b'), say(2, 1, 'c')], 'a b c | Step 0: current'],
  ['the first end', [step(1, 0), guideEnd(2, 'failed'), guideEnd(1, 'done'), step(3, 1)], ' | Step 0: open | failed'],
  ['no step under way once it has failed', [step(1, 0), step(1, 1), step(1, 0), guideEnd(1, 'failed')], ' | Step 0: open | Step 1: open | failed'],
  ['no step of nowhere', [step(2, 0), say(2, 0, 'a'), step(1, 50)], ''],
])('an answer has %s', (_, messages, answer) => {
  const { log, hear, answers } = start()
  log.onAskSent(ask(1))
  hear(...messages)
  expect(answers()).toEqual([answer])
})

test('an answer of which nothing has come by the end of its turn has failed, and still takes what comes later', () => {
  const { log, hear, answers } = start()
  log.onAskSent(ask(1))
  log.onAskSent(ask(2))
  hear(say(2, 0, 'Yes.'))
  expect(answers()).toEqual(['', 'Yes.'])
  log.onTurnEnd(1)
  log.onTurnEnd(2)
  expect(answers()).toEqual([' | failed', 'Yes.'])
  hear(say(1, 0, 'Late'))
  expect(answers()).toEqual(['Late', 'Yes.'])
})

test('only the question that met a limit says so, and which one it was', () => {
  const { log, hear, answers } = start()
  const used = { used: 20, limit: 20 }
  const status = { plan: 'free', guide: used, agent: used, periodEnd: '', planEndsAt: null, graceEndsAt: null, paidThrough: null } as const
  for (const turnId of [1, 2, 3]) log.onAskSent(ask(turnId))
  hear({ type: 'limit', turnId: 2, kind: 'guide', reason: 'plan', status }, { type: 'limit', turnId: 3, kind: 'agent', reason: 'plan', status })
  for (const turnId of [1, 2, 3]) log.onTurnEnd(turnId)
  expect(answers()).toEqual([' | failed', ' | questionLimit', ' | taskLimit'])
})

test('a walkthrough ends with a newer question, whose own gets nothing that comes late for it, and when it is left', () => {
  const { log, hear, answers } = start()
  log.onAskSent(ask(1))
  hear(step(1, 0))
  log.onAskSent(ask(3))
  hear(step(3, 0, 'New'), step(2, 1, 'Old'), say(2, 0, 'Old words'), say(1, 0, 'Late'))
  expect(answers()).toEqual(['Late | Step 0: open | failed', ' | New: current'])
  log.onWalkLeft()
  expect(answers()?.[1]).toBe(' | New: open | failed')
})

test.each([
  ['all', [1, 2]],
  ['the latest conversation', [2]],
])('after %s was deleted, nothing that comes late for it lands anywhere', (_, turns) => {
  const { log, clock, hear, answers } = start()
  log.onAskSent(ask(1))
  hear(step(1, 0))
  clock.now += 600_000
  log.onAskSent(ask(2))
  hear(step(2, 0))
  log.remove(new Set(turns))
  const before = clock.changes
  const kept = answers()
  const late = [say(2, 0, 'Late'), step(2, 1), step(3, 1), say(3, 0, 'Late'), guideEnd(3, 'done')]
  hear(...late)
  expect([answers(), clock.changes]).toEqual([kept, before])
  log.onAskSent(ask(4))
  hear(step(4, 0), ...late)
  expect(answers(log.summaries[0]?.id)).toEqual([' | Step 0: current'])
})
