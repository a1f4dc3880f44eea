import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { agentClock } from '../clock'
import { fakeHelpers } from '../scripts/helper.fixture'
import { createTypingHelper } from './typing-helper'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function typing() {
  const helpers = fakeHelpers()
  const lines: string[] = []
  const typing = createTypingHelper({ start: helpers.start, clock: agentClock, log: (line) => lines.push(line) })
  async function ready() {
    const started = typing.ready()
    helpers.last().say('ready\r\n')
    await started
    return helpers.last()
  }
  return { ...typing, ...helpers, ready, startedOk: typing.ready, lines, log: () => lines.splice(0) }
}

const failure = (call: Promise<void>) => call.then(() => 'ok', (error: Error) => `${error.name}: ${error.message}`)

test('requests go out one at a time, in order, and each gets its own answer', async () => {
  const { type, key, ready, log } = typing()
  const helper = await ready()
  const calls = [type('Oʻ\t'), key(65, true), key(65, false)].map(failure)
  await vi.advanceTimersByTimeAsync(0)
  expect(helper.written).toEqual(['T T8q7CQ==\n'])
  helper.say('o')
  helper.say('k\nwarning: nobody asked\n')
  await vi.advanceTimersByTimeAsync(0)
  helper.say('fail sent-0-of-1-error-5\n')
  await vi.advanceTimersByTimeAsync(0)
  helper.say('ok\n')
  expect(await Promise.all(calls)).toEqual(['ok', 'TypingHelperError: fail sent-0-of-1-error-5', 'ok'])
  expect(helper.written.slice(1)).toEqual(['K 65 d\n', 'K 65 u\n'])
  expect(log()).toEqual(['[agent] typing helper ready in 0 ms', '[agent] typing helper step failed: sent-0-of-1-error-5'])
})

test('nothing is written to a helper that still starts, nor for a key that is no letter or digit', async () => {
  const { type, key, started, warm, log } = typing()
  warm()
  expect(await failure(type('late'))).toBe('TypingHelperError: not-ready')
  expect(await failure(type(''))).toBe('ok')
  for (const code of [64, 91, 65.5]) expect(await failure(key(code, true))).toBe('TypingHelperError: not a letter or digit key')
  expect(started.map(({ written }) => written)).toEqual([[]])
  expect(log()).toEqual(['[agent] typing helper step failed: not-ready'])
})

test('a hung helper is killed, and a new one starts at once', async () => {
  const { type, ready, started, log } = typing()
  const helper = await ready()
  const call = failure(type('a'))
  await vi.advanceTimersByTimeAsync(5_000)
  expect([await call, helper.killed]).toEqual(['TypingHelperError: step-timeout', true])
  helper.say('ok\n')
  const next = await ready()
  expect(started).toEqual([helper, next])
  expect(log()).toContain('[agent] typing helper step failed: step-timeout')
})

test('after starts that failed it waits longer and longer before the next', async () => {
  const { startedOk, started, last, log } = typing()
  const waits: number[] = []
  for (let round = 0; round < 7; round++) {
    const ready = startedOk()
    last().say('unavailable language-mode\n')
    expect(await ready).toBe(false)
    const before = started.length
    let waited = 0
    while (started.length === before) {
      await vi.advanceTimersByTimeAsync(10_000)
      waited += 10
      void startedOk()
    }
    waits.push(waited)
  }
  expect(waits).toEqual([30, 60, 120, 240, 480, 600, 600])
  expect(log()[0]).toBe('[agent] typing helper unavailable: language-mode')
})

test('it ends after two minutes with nothing to do, and a stop ends the wait for its start', async () => {
  const { ready, startedOk, type } = typing()
  const helper = await ready()
  await vi.advanceTimersByTimeAsync(119_000)
  const call = type('a')
  await vi.advanceTimersByTimeAsync(0)
  helper.say('ok\n')
  await call
  await vi.advanceTimersByTimeAsync(119_000)
  expect(helper.killed).toBe(false)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(helper.killed).toBe(true)
  const stop = new AbortController()
  const waiting = startedOk(stop.signal)
  stop.abort()
  expect(await waiting).toBe(false)
})
