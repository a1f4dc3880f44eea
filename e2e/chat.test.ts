import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { conversationOf } from '../dev/server'
import { requestCode, verifyCode } from '../src/shared/account-messages'
import { historyState } from '../src/shared/history-messages'
import { startTovrane, type Tovrane } from './app'
import { askAloud } from './ask'
import { noPicture } from './screen-faults'

const ENGLISH = { voice: { uiLang: 'en', voiceLang: 'en' } } as const

const list = ({ home }: Tovrane) => home.page.getByRole('navigation', { name: 'Conversations' })
const log = ({ home }: Tovrane) => home.page.getByRole('log')
const field = ({ home }: Tovrane) => home.page.getByLabel('Message')
const isShown = async ({ home }: Tovrane) => (await home.state())?.visible

async function ask(app: Tovrane, question: string): Promise<void> {
  await field(app).fill(question)
  await app.keyboard.press('Enter')
  await expect.poll(() => field(app).inputValue()).toBe('')
}

test('an answer grows while one watches, its steps are ticked off behind Home, and the next question goes on from there', async () => {
  const app = await startTovrane({ person: true, settings: ENGLISH })
  const { home, keyboard, server } = app
  await home.connection('Ready')
  await home.tab('Chat')
  await ask(app, 'Show me how')

  // What is pointed at must not lie under Home.
  await expect.poll(() => isShown(app)).toBe(false)
  await app.overlay().page.locator('.mark-strokes').first().waitFor()
  await app.sample('form').getByRole('textbox', { name: 'Name' }).click()
  await keyboard.type('Malika', { delay: 30 })
  await expect.poll(() => app.log).toContain('step 1 done')
  await app.tap('Control+Alt+h')
  await expect.poll(() => isShown(app)).toBe(true)
  const steps = log(app).getByRole('listitem')
  await expect.poll(() => steps.first().getByLabel('Done').count()).toBe(1)

  server.hear('And what is this?')
  server.on('ask', (turn) => turn.say('A check box.'))
  await askAloud(app)
  await log(app).getByText('A check box.').waitFor()
  expect(await log(app).getByLabel('Thinking').count()).toBe(0)
  expect(await log(app).locator('.chat-question').allInnerTexts()).toEqual(['Show me how', 'And what is this?'])
})

test('a person finds and deletes what they asked before, and the next one at this computer meets nothing of it', async () => {
  const app = await startTovrane({ realSignIn: true, settings: { ...ENGLISH, onboarding: { done: true } } })
  const { home, server } = app
  const { page } = home
  const anna = 'anna@example.com'
  const stored = Array.from({ length: 60 }, (_, n) => conversationOf({ hoursAgo: n + 1, exchanges: [{ ask: `Old ${n}`, answer: `Answer ${n}.` }] }))
  server.conversations.keep(anna, ...stored)
  await app.signIn(anna)
  await home.open('home')
  await page.getByRole('article', { name: 'Old 0' }).getByRole('button').click()
  await log(app).getByText('Answer 0.').waitFor()

  await list(app).getByRole('button', { name: 'Show more' }).click()
  await list(app).getByRole('button', { name: 'Old 59' }).click()
  await log(app).getByText('Answer 59.').waitFor()
  expect(await field(app).evaluate((input) => input === document.activeElement)).toBe(true)
  await field(app).fill('Half a question')

  await page.getByRole('button', { name: 'Delete the conversation' }).click()
  await app.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Delete the conversation' }).click()
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await log(app).getByText('Answer 0.').waitFor()
  expect(server.conversations.of(anna)).toHaveLength(59)
  expect(await field(app).inputValue()).toBe('')
  await field(app).fill('A secret of mine')

  await home.open('settings/account')
  await page.getByRole('button', { name: 'Sign out' }).click()
  await expect.poll(() => home.connection('Sign in').then(() => true)).toBe(true)
  await home.asks(requestCode, { email: 'boris@example.com' })
  await home.asks(verifyCode, { code: server.accounts.codeFor('boris@example.com') ?? '', consent: true })
  await home.open('chat')
  await home.shows('Your conversations will be here')
  await home.shows('Where do we start?')
  expect(await field(app).inputValue()).toBe('')
  expect(await page.locator('body').innerText()).not.toMatch(/Old|Answer|secret/)
})

test('without a connection nothing is lost: what was opened and asked waits for it', async () => {
  const app = await startTovrane({ realSignIn: true, settings: { ...ENGLISH, onboarding: { done: true } } })
  const { home, keyboard, server } = app
  const stored = Array.from({ length: 5 }, (_, n) => conversationOf({ hoursAgo: n + 1, exchanges: [{ ask: `Old ${n}`, answer: `Answer ${n}.` }] }))
  server.conversations.keep('anna@example.com', ...stored)
  await app.signIn('anna@example.com')
  await home.open('chat')
  await log(app).getByText('Answer 0.').waitFor()
  await server.stop()
  await home.connection('Reconnecting…')

  await list(app).getByRole('button', { name: 'Old 4' }).click()
  await field(app).fill('And now?')
  await keyboard.press('Enter')
  const reasons = home.page.getByRole('status').filter({ hasText: 'Reconnecting…' })
  await expect.poll(() => reasons.count()).toBe(2)
  expect(await field(app).inputValue()).toBe('And now?')

  await server.start()
  await app.desktop.powerEvent('resume')
  await log(app).getByText('Answer 4.').waitFor()
  await expect.poll(() => reasons.count()).toBe(0)
  await keyboard.press('Enter')
  expect(await server.record.next('ask')).toMatchObject({ text: 'And now?' })
})

test('a question shows as soon as it is asked, and comes back with all that was typed since when it could not go', async () => {
  const app = await startTovrane({ person: true, settings: ENGLISH, fault: noPicture })
  const { home, keyboard, server } = app
  await home.connection('Ready')
  await home.tab('Chat')
  await home.shows('Where do we start?')
  await ask(app, 'What is this?')
  await log(app).getByText('What is this?').waitFor()
  expect(server.record.messages('ask')).toEqual([])
  await keyboard.type('And that?')

  await server.stop()
  await expect.poll(() => field(app).inputValue()).toBe('What is this? And that?')
  await home.shows('Reconnecting…')
  await home.shows('Where do we start?')
})

test('who reads further up or at the end stays there with what they selected, whatever comes and goes', async () => {
  const app = await startTovrane({ realSignIn: true, settings: { ...ENGLISH, appearance: { reducedMotion: true }, onboarding: { done: true } } })
  const { home, server } = app
  const exchanges = Array.from({ length: 150 }, (_, n) => ({ ask: `Question ${n}`, answer: 'A long answer. '.repeat(20) }))
  server.conversations.keep('anna@example.com', conversationOf({ hoursAgo: 1, exchanges }))
  await app.signIn('anna@example.com')
  await home.open('chat')

  async function scrollTo(goal: Locator): Promise<void> {
    // More is drawn as one comes near the top.
    const top = () => log(app).evaluate((lane) => lane.firstElementChild?.scrollIntoView())
    await expect.poll(() => top().then(() => goal.count())).toBe(1)
    await goal.evaluate((element) => element.scrollIntoView())
  }
  async function movedBy(text: string, meanwhile: () => Promise<unknown>): Promise<number> {
    const placeOf = async () => (await log(app).getByText(text, { exact: true }).boundingBox())?.y ?? NaN
    const before = await placeOf()
    await meanwhile()
    return (await placeOf()) - before
  }

  const earlier = home.page.getByRole('button', { name: 'Show earlier' })
  await scrollTo(earlier)
  expect(await movedBy('Question 100', () => earlier.click().then(() => earlier.waitFor({ state: 'hidden' })))).toBeCloseTo(0, 0)

  let goOn = () => {}
  const isScrolled = new Promise<void>((resolve) => (goOn = resolve))
  server.on('ask', async (turn) => {
    for (let part = 0; part < 4; part++) turn.say('Once upon a time. '.repeat(25))
    await isScrolled
    turn.say('The end. '.repeat(60))
  })
  await ask(app, 'Tell me a story')
  await log(app).getByText('Once upon a time.').waitFor()
  // As its dots go, the browser moves whoever is at the very top.
  await log(app).getByLabel('Thinking').waitFor({ state: 'detached' })
  await scrollTo(log(app).getByText('Tell me a story'))
  await log(app).locator('.chat-text').last().evaluate(({ firstChild: words }) => words && getSelection()?.setBaseAndExtent(words, 0, words, 4))
  const end = async () => {
    goOn()
    await log(app).getByText('The end.').waitFor()
  }
  expect(await movedBy('Tell me a story', end)).toBeCloseTo(0, 0)
  expect(await log(app).evaluate(() => String(getSelection()))).toBe('Once')

  // Something goes, and as much comes before the next picture. The pointer, which moves, looks at the layout in between.
  await log(app).locator('[data-entry]').last().evaluate(async (entry) => {
    const painted = () => new Promise<unknown>((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
    entry.scrollIntoView({ block: 'end' })
    await painted()
    entry.setAttribute('hidden', '')
    entry.getBoundingClientRect()
    entry.removeAttribute('hidden')
    await painted()
  })
  const belowEnd = () => log(app).evaluate((lane) => (lane.lastElementChild?.getBoundingClientRect().bottom ?? 0) - lane.getBoundingClientRect().bottom)
  expect(await belowEnd()).toBeCloseTo(0, 0)

  // Who goes back to the end gets there, though the answer grows on the way.
  await log(app).evaluate((lane) => {
    const grow = () => lane.querySelector('.chat-entries > :last-child')?.append('And so on. '.repeat(100))
    lane.scrollTop = -300
    lane.addEventListener('keydown', () => setTimeout(grow, 50), { once: true })
  })
  await log(app).press('End')
  await log(app).getByText('And so on.').waitFor()
  await expect.poll(belowEnd).toBeCloseTo(0, 0)

  // Who has hardly scrolled still reads the newest.
  await log(app).evaluate(async (lane) => {
    const painted = () => new Promise<unknown>((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
    lane.scrollTop = -20
    await painted()
    lane.querySelector('.chat-entries > :last-child')?.append('And on. '.repeat(100))
    await painted()
  })
  expect(await belowEnd()).toBeCloseTo(20, 0)
})

test('a question without an answer says so and is asked again from the field, where Esc first ends what is being composed', async () => {
  const app = await startTovrane({ person: true, settings: ENGLISH })
  const { home, keyboard, page, server } = app
  await home.connection('Ready')
  await home.tab('Chat')
  const answerAgain = server.on('ask', (turn) => turn.fail('bad_message'))
  await ask(app, 'What is this?')
  await home.button('No answer, ask again').click()
  expect(await field(app).inputValue()).toBe('What is this?')

  answerAgain()
  server.on('ask', (turn) => turn.say('A check box.'))
  await keyboard.press('Enter')
  await log(app).getByText('A check box.').waitFor()
  const ime = await page.context().newCDPSession(page)
  await ime.send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 })
  await keyboard.press('Escape')
  await ime.send('Input.imeSetComposition', { text: '', selectionStart: 0, selectionEnd: 0 })
  // The core has heard the key by then.
  await home.asks(historyState, true)
  expect(await isShown(app)).toBe(true)
  // Not at once: the input hook may still report the first one.
  await expect.poll(() => keyboard.press('Escape').then(() => isShown(app))).toBe(false)
})

test('after a restart the server goes on with the conversation, which shows and goes as a whole, whatever another computer asks', async () => {
  const app = await startTovrane({ realSignIn: true, settings: { ...ENGLISH, onboarding: { done: true } } })
  const { home, server } = app
  const anna = 'anna@example.com'
  const earlier = conversationOf({ hoursAgo: 0.01, exchanges: [{ ask: 'How do I start?', answer: 'With this.' }] })
  server.conversations.keep(anna, earlier)
  await app.signIn(anna)
  await home.open('chat')
  await log(app).getByText('With this.').waitFor()
  server.on('ask', (turn) => turn.say('Like that.'))
  await ask(app, 'And then?')
  await log(app).getByText('Like that.').waitFor()
  const questions = () => log(app).locator('.chat-question').allInnerTexts()
  await expect.poll(questions).toEqual(['How do I start?', 'And then?'])

  server.conversations.keep(anna, conversationOf({ hoursAgo: 0, exchanges: [{ ask: 'From elsewhere', answer: 'Yes.' }] }))
  await home.open()
  await list(app).getByRole('button', { name: 'From elsewhere' }).waitFor()
  await list(app).getByRole('button', { name: 'How do I start?' }).click()
  await home.button('Delete the conversation').click()
  await home.page.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect.poll(() => server.conversations.of(anna).map(({ title }) => title)).toEqual(['From elsewhere'])
})
