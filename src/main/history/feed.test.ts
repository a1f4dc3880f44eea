import { expect, test } from 'vitest'
import { feedHistory } from './feed'
import { PersonHistory } from './person-history'
import { say } from './session.fixture'
import { NOTHING_STORED } from './stored-conversations'

const context = { appName: 'Notes', windowTitle: '', uiLang: 'en' }
const ask = { type: 'ask', turnId: 1, text: 'Question 1', lang: 'en', mode: 'auto', images: [], context }

test('a test run writes into the history all that it gives, or nothing', () => {
  const history = new PersonHistory({ stored: NOTHING_STORED, now: () => 0, elapsed: () => 0, newId: () => 'one', changed() {} })
  feedHistory(history, undefined)
  for (const wrong of [{ sent: [ask], received: [{}] }, { sent: [{ type: 'cancel' }] }, { sent: ask }, 7]) {
    expect(() => feedHistory(history, wrong)).toThrow('historyFeed: sent takes ask messages, received server messages')
  }
  expect(history.log.summaries).toEqual([])
  feedHistory(history, { sent: [ask], received: [say(1, 0, 'Yes.')] })
  expect(history.log.conversation('one')?.entries).toMatchObject([{ text: 'Question 1' }, { text: 'Yes.' }])
})
