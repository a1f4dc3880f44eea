import { LangSchema, TurnIdSchema } from '@tovrane/protocol'
import { z } from 'zod'
import { coreState, noPayload, readerOf, type CoreMessage, type PageMessage } from './messages'
import { parseMicDeviceList, type MicDeviceList } from './mic-devices'

/** Why the microphone cannot go on. */
export const MIC_ERROR_REASONS = ['denied', 'no_device', 'failed'] as const
export type MicErrorReason = (typeof MIC_ERROR_REASONS)[number]

/** The short sounds that the audio page can play. */
export const EARCON_NAMES = ['listen', 'send', 'stepDone', 'ask', 'agentDone', 'tap', 'success'] as const
export type EarconName = (typeof EARCON_NAMES)[number]

/** The short sounds that Home may ask for. */
export const UI_SOUND_NAMES = ['tap', 'success'] as const
export type UiSoundName = (typeof UI_SOUND_NAMES)[number]

export const MAX_CHUNK_BYTES = 65536
export const MAX_MP3_BYTES = 1024 * 1024

const bytes = z.instanceof(Uint8Array)
const sentenceIndex = z.number().int().min(0)
const wholeIn = (low: number, high: number) => z.number().int().min(low).max(high)

const turnMessage = z.object({ turnId: TurnIdSchema })
/** What many of these messages carry: the id of the microphone capture or of the answer they are about. */
export type TurnMessage = z.infer<typeof turnMessage>
export const parseTurnMessage = readerOf(turnMessage)
export const parseMicStart = parseTurnMessage

const playChunk = turnMessage.extend({
  mp3: bytes.refine((mp3) => mp3.length > 0 && mp3.length <= MAX_MP3_BYTES),
})
export const parsePlayChunk = readerOf(playChunk)

const playSentence = turnMessage.extend({ index: sentenceIndex, text: z.string() })
export const parsePlaySentence = readerOf(playSentence)

const earcon = z.object({ name: z.enum(EARCON_NAMES) })
export const parseEarconMessage = readerOf(earcon)

export interface AudioReady {
  readonly canReadMic: boolean
}

export function parseReady(payload: unknown): AudioReady {
  const cannot = z.object({ canReadMic: z.literal(false) }).safeParse(payload).success
  return { canReadMic: !cannot }
}

const micChunk = turnMessage.extend({
  pcm: bytes.refine((pcm) => pcm.length % 2 === 0 && pcm.length <= MAX_CHUNK_BYTES),
})
export type MicChunk = z.infer<typeof micChunk>
export const parseMicChunk = readerOf(micChunk)

const micLevel = turnMessage.extend({ level: z.number().transform((level) => Math.min(1, Math.max(0, level))) })
export type MicLevel = z.infer<typeof micLevel>
export const parseMicLevel = readerOf(micLevel)

const micGaps = z.object({ gaps: wholeIn(0, Number.MAX_SAFE_INTEGER).catch(0) })
const voiceFigures = z.object({ speechDb: wholeIn(-200, 0), gainDb: wholeIn(-60, 60) })

export interface MicStopped extends TurnMessage {
  /** How often the microphone's input skipped ahead. */
  readonly gaps?: number
  /** How loud the voice was at its loudest, and the lift it got. Both, or neither when there was only digital silence. */
  readonly speechDb?: number
  readonly gainDb?: number
}

export function parseMicStopped(payload: unknown): MicStopped | null {
  const turn = parseTurnMessage(payload)
  return turn && { ...turn, ...micGaps.parse(payload), ...voiceFigures.safeParse(payload).data }
}

const micError = turnMessage.extend({ reason: z.enum(MIC_ERROR_REASONS) })
export type MicError = z.infer<typeof micError>
export const parseMicError = readerOf(micError)

const playCaption = turnMessage.extend({ text: z.string(), index: sentenceIndex.optional().catch(undefined) })
export type PlayCaption = z.infer<typeof playCaption>
export const parsePlayCaption = readerOf(playCaption)

const playProgress = turnMessage.extend({ seconds: z.number().min(0) })
export type PlayProgress = z.infer<typeof playProgress>
export const parsePlayProgress = readerOf(playProgress)

const playEnded = turnMessage.extend({ broken: z.boolean().catch(false) })
export type PlayEnded = z.infer<typeof playEnded>
export const parsePlayEnded = readerOf(playEnded)

const uiSound = z.object({ name: z.enum(UI_SOUND_NAMES) })
export const parseUiSoundMessage = readerOf(uiSound)

const voiceSample = z.object({ lang: LangSchema, voice: z.literal([0, 1]) })
export type VoiceSampleRequest = z.infer<typeof voiceSample>
export const parseVoiceSampleRequest = readerOf(voiceSample)

/** What the core asks of the audio page, and nobody else. */
export const audioRequests = {
  micStart: { name: 'tovrane:audio.micStart', read: parseMicStart },
  /** The page sends what it still holds, then reports the microphone closed. */
  micStop: { name: 'tovrane:audio.micStop', read: parseTurnMessage },
  /** Replaces an answer still playing, which gets no end report. */
  playBegin: { name: 'tovrane:audio.playBegin', read: parseTurnMessage },
  playChunk: { name: 'tovrane:audio.playChunk', read: parsePlayChunk },
  /** The sentence whose audio follows. */
  playSentence: { name: 'tovrane:audio.playSentence', read: parsePlaySentence },
  /** No more audio: play what has come, then report the end. */
  playEnd: { name: 'tovrane:audio.playEnd', read: parseTurnMessage },
  /** Drop the answer at once; no end report follows. */
  playStop: { name: 'tovrane:audio.playStop', read: noPayload },
  earcon: { name: 'tovrane:audio.earcon', read: parseEarconMessage },
  listMics: { name: 'tovrane:audio.listMics', read: noPayload },
} satisfies Record<string, CoreMessage<{}>>

/** What the audio page reports to the audio bridge. */
export const audioReports = {
  /** The page listens, and no microphone is open. */
  ready: { name: 'tovrane:audio.ready', from: ['audio'], read: parseReady },
  micChunk: { name: 'tovrane:audio.micChunk', from: ['audio'], read: parseMicChunk },
  /** The level of the chunk just sent. */
  micLevel: { name: 'tovrane:audio.micLevel', from: ['audio'], read: parseMicLevel },
  /** Comes after the microphone's last chunk. */
  micStopped: { name: 'tovrane:audio.micStopped', from: ['audio'], read: parseMicStopped },
  micError: { name: 'tovrane:audio.micError', from: ['audio'], read: parseMicError },
  /** The answer's first sound is heard. */
  playStarted: { name: 'tovrane:audio.playStarted', from: ['audio'], read: parseTurnMessage },
  playCaption: { name: 'tovrane:audio.playCaption', from: ['audio'], read: parsePlayCaption },
  /** The answer is still moving on; comes about once a second. */
  playProgress: { name: 'tovrane:audio.playProgress', from: ['audio'], read: parsePlayProgress },
  /** The answer is over: played to its end, or broken off. */
  playEnded: { name: 'tovrane:audio.playEnded', from: ['audio'], read: parsePlayEnded },
} satisfies Record<string, PageMessage<{}>>

/** The list of microphones: the audio page reports it, the core keeps it, Home follows it. */
export const micDevicesReport: PageMessage<MicDeviceList> = {
  name: 'tovrane:audio.micDevices',
  from: ['audio'],
  read: parseMicDeviceList,
}
export const micDevicesState = coreState({
  name: 'tovrane:home.micDevices',
  from: ['home'],
  read: parseMicDeviceList,
  refusal: { answer: { devices: [] } },
})

export const uiSoundRequest: PageMessage<{ name: UiSoundName }> = {
  name: 'tovrane:home.uiSound',
  from: ['home'],
  read: parseUiSoundMessage,
}
export const voiceSampleRequest: PageMessage<VoiceSampleRequest> = {
  name: 'tovrane:home.voiceSample',
  from: ['home'],
  read: parseVoiceSampleRequest,
}
