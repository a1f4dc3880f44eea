import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MicCapture } from './mic-capture'
import type { MicFrame, OpenMicrophone } from './microphone'
import { amplitudeAt, cutUnevenly, tone } from './tone.fixture'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A device that gives the frames it is fed; once stopped, its stream ends behind them unless it hangs. */
function fakeMicrophone({ hangs = false } = {}) {
  const frames: (MicFrame | Error | undefined)[] = []
  let wake: (() => void) | undefined
  let at = 0
  const add = (frame: MicFrame | Error | undefined) => {
    frames.push(frame)
    wake?.()
  }
  const mic: OpenMicrophone & { released: boolean } = {
    released: false,
    async read() {
      if (frames.length === 0) await new Promise<void>((resolve) => (wake = resolve))
      const frame = frames.shift()
      if (frame instanceof Error) throw frame
      return frame
    },
    close: () => void (hangs || add(undefined)),
    release: () => void (mic.released = true),
  }
  return {
    mic,
    unplug: () => add(undefined),
    fail: () => add(new Error('read')),
    skip: (seconds: number) => void (at += seconds * 1e6),
    feed(sampleRate: number, ...pieces: Float32Array[]) {
      for (const samples of pieces) {
        add({ channels: [samples], sampleRate, timestampUs: at })
        at += (samples.length / sampleRate) * 1e6
      }
    },
  }
}

function capture(open: () => Promise<OpenMicrophone>) {
  const reports: { name: string; turnId: number; pcm?: Uint8Array; [field: string]: unknown }[] = []
  const capture = new MicCapture({
    open,
    send: ({ name }, payload) => void reports.push({ name: name.replace('tovrane:audio.', ''), turnId: 0, ...payload }),
    onRunning: (turnId) => void reports.push({ name: 'running', turnId }),
    onEnded: (turnId) => void reports.push({ name: 'ended', turnId }),
  })
  const but = (...names: string[]) => reports.filter(({ name }) => !names.includes(name))
  const samples = (turnId: number) => {
    const bytes = reports.flatMap((report) => (report.turnId === turnId ? [...(report.pcm ?? [])] : []))
    return Float32Array.from(new Int16Array(Uint8Array.from(bytes).buffer), (sample) => sample / 32767)
  }
  return { capture, reports, samples, /** All but the sound itself. */ outcome: () => but('micChunk', 'micLevel') }
}

const settled = () => vi.advanceTimersByTimeAsync(0)

test.each([44100, 48000, 96000])('a tone from a %d Hz microphone arrives with its pitch, length and level', async (rate) => {
  const device = fakeMicrophone()
  const { capture: mic, reports, samples, outcome } = capture(async () => device.mic)
  mic.start(7)
  await settled()
  device.feed(rate, ...cutUnevenly(tone(rate, 1.23, 440, 0.4), rate / 40))
  await settled()
  mic.stop(7)
  await settled()

  const heard = samples(7)
  expect(heard).toHaveLength(1.23 * 16000)
  expect(amplitudeAt(heard.subarray(800, 16800), 16000, 440)).toBeCloseTo(0.4, 2)

  const chunks = reports.filter(({ name }) => name === 'micChunk').map(({ pcm }) => pcm?.length)
  expect(chunks).toEqual([...Array<number>(24).fill(1600), 960])
  // A level behind every whole chunk, and nothing behind the last report.
  expect(reports.map(({ name }) => name).slice(-5)).toEqual(['micChunk', 'micLevel', 'micChunk', 'micStopped', 'ended'])
  expect(outcome().at(-2)).toEqual({ name: 'micStopped', turnId: 7, speechDb: -11, gainDb: 0 })
  expect(device.mic.released).toBe(true)
})

test('a new rate in the middle and a skipped moment lose nothing of what came', async () => {
  const device = fakeMicrophone()
  const { capture: mic, samples, outcome } = capture(async () => device.mic)
  mic.start(1)
  await settled()
  device.feed(48000, tone(48000, 0.1, 440, 0.4))
  device.skip(0.5)
  device.feed(16000, tone(16000, 0.1, 440, 0.4))
  await settled()
  mic.stop(1)
  await settled()
  expect(samples(1)).toHaveLength(3200)
  expect(outcome().at(-2)).toMatchObject({ name: 'micStopped', gaps: 1 })
})

test('a turn that is replaced still sends its tail, under its own id, even if its device hangs', async () => {
  const devices = [fakeMicrophone({ hangs: true }), fakeMicrophone()] as const
  const opening = devices.values()
  const { capture: mic, samples, outcome } = capture(async () => opening.next().value?.mic ?? Promise.reject(new Error()))
  mic.start(1)
  await settled()
  devices[0].feed(16000, new Float32Array(1000).fill(0.1))
  await settled()
  mic.start(2)
  await settled()
  devices[1].feed(16000, new Float32Array(500).fill(0.1))
  await vi.advanceTimersByTimeAsync(200)
  expect(samples(1)).toHaveLength(1000)
  expect(outcome().map(({ name, turnId }) => `${name} ${turnId}`)).toEqual(['running 1', 'running 2', 'micStopped 1', 'ended 1'])
  mic.stop(1)
  await settled()
  expect(outcome()).toHaveLength(4)
})

test('a stop while the device is opening ends as stopped, whether it then opens or not', async () => {
  for (const opens of [true, false]) {
    const device = fakeMicrophone()
    let settle: (() => void) | undefined
    const opening = new Promise<OpenMicrophone>((resolve, reject) => {
      settle = () => (opens ? resolve(device.mic) : reject(new DOMException('', 'NotAllowedError')))
    })
    const { capture: mic, reports } = capture(() => opening)
    mic.start(3)
    mic.stop(3)
    await vi.advanceTimersByTimeAsync(1000)
    expect(reports).toEqual([])
    settle?.()
    await settled()
    expect(reports).toEqual([{ name: 'micStopped', turnId: 3 }, { name: 'ended', turnId: 3 }])
    expect(device.mic.released).toBe(opens)
  }
})

test('what fails by itself is one error', async () => {
  for (const [failure, reason] of [['unplug', 'no_device'], ['fail', 'failed']] as const) {
    const device = fakeMicrophone()
    const { capture: mic, outcome } = capture(async () => device.mic)
    mic.start(4)
    await settled()
    device.feed(16000, new Float32Array(1000))
    device[failure]()
    await settled()
    mic.stop(4)
    await vi.advanceTimersByTimeAsync(1000)
    expect(outcome()).toEqual([{ name: 'running', turnId: 4 }, { name: 'micError', turnId: 4, reason }, { name: 'ended', turnId: 4 }])
    expect(device.mic.released).toBe(true)
  }
  const { capture: refused, reports } = capture(() => Promise.reject(new DOMException('', 'NotAllowedError')))
  refused.start(5)
  await settled()
  expect(reports[0]).toEqual({ name: 'micError', turnId: 5, reason: 'denied' })
})
