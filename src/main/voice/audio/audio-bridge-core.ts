import {
  audioRequests,
  MAX_MP3_BYTES,
  type AudioReady,
  type EarconName,
  type MicChunk,
  type MicError,
  type MicErrorReason,
  type MicLevel,
  type MicStopped,
  type PlayCaption,
  type PlayEnded,
  type PlayProgress,
  type TurnMessage,
} from '../../../shared/audio-messages'
import type { CoreMessage } from '../../../shared/messages'
import { createEmitter, errorName, type Listener } from '../../events'

const MIC_WINDOW_WAIT_MS = 3000

type Subscribe<Args extends unknown[]> = (listener: Listener<Args>) => () => void

/**
 * The microphone and the speaker, as the rest of the core knows them. There is one microphone and one answer for
 * everybody: a new start replaces the current one, whoever asked for it, and listeners tell theirs apart by its id.
 * Every start that is stopped or replaced is heard as stopped, every one that fails as an error.
 */
export interface AudioBridge {
  micStart(id: number): void
  micStop(id: number): void
  /** 16 kHz signed 16-bit little-endian mono PCM, 50 ms each but the last. */
  onMicChunk: Subscribe<[id: number, pcm: Uint8Array]>
  onMicLevel: Subscribe<[id: number, level: number]>
  onMicStopped: Subscribe<[id: number]>
  onMicError: Subscribe<[id: number, reason: MicErrorReason]>

  playBegin(turnId: number): void
  playChunk(turnId: number, mp3: Uint8Array): void
  /** The sentence whose audio follows. */
  playSentence(turnId: number, index: number, text: string): void
  playEnd(turnId: number): void
  /** Drops the answer at once; nobody hears an end for it. */
  playStop(): void
  onPlayStarted: Subscribe<[turnId: number]>
  onPlayCaption: Subscribe<[turnId: number, text: string, index: number | undefined]>
  /** The answer is still sounding, `seconds` into its own audio; about once for every second of it. */
  onPlayProgress: Subscribe<[turnId: number, seconds: number]>
  /** `broken`: the answer was not played to its end, or not at all. */
  onPlayEnded: Subscribe<[turnId: number, broken: boolean]>

  /** Plays a short sound, whatever the settings say: whoever asks has looked at them. */
  earcon(name: EarconName): void
  refreshMicDevices(): void
  stop(): void
}

export interface AudioBridgePorts {
  /** Gives the audio page one message; may throw. */
  send<T extends {}>(message: CoreMessage<T>, payload: T): void
  ensureMicAccess(): Promise<boolean>
  log(line: string): void
}

interface MicStart {
  readonly turnId: number
  /** The system allows the microphone for this start. */
  granted: boolean
  /** The page was asked to open it, and will report how it ended. */
  forwarded: boolean
  waitTimer?: ReturnType<typeof setTimeout>
}

/** What the audio bridge decides, without the window it decides about. */
export function createAudioBridgeCore({ send, ensureMicAccess, log }: AudioBridgePorts) {
  const onThrow = (name: string) => log(`[audio] a listener threw: ${name}`)
  const events = <Args extends unknown[]>() => createEmitter<Args>({ onThrow })
  const micChunk = events<[number, Uint8Array]>()
  const micLevel = events<[number, number]>()
  const micStopped = events<[number]>()
  const micError = events<[number, MicErrorReason]>()
  const playStarted = events<[number]>()
  const playCaption = events<[number, string, number | undefined]>()
  const playProgress = events<[number, number]>()
  const playEnded = events<[number, boolean]>()

  let ready = false
  let current: MicStart | undefined
  let lastAllowed = false
  let playTurn: number | undefined

  function trySend<T extends {}>(message: CoreMessage<T>, payload: T): boolean {
    try {
      send(message, payload)
      return true
    } catch (error) {
      log(`[audio] send failed: ${errorName(error)}`)
      return false
    }
  }

  function dropStart() {
    clearTimeout(current?.waitTimer)
    current = undefined
  }

  /** Ends the current start. Unless the page can be asked to close it, and so will report, its end is told here. */
  function closeStart(start: MicStart) {
    const pageWillReport = start.forwarded && trySend(audioRequests.micStop, { turnId: start.turnId })
    if (pageWillReport) return
    dropStart()
    micStopped.emitSoon(start.turnId)
  }

  function failStart(start: MicStart, reason: MicErrorReason) {
    dropStart()
    micError.emit(start.turnId, reason)
  }

  function forward(start: MicStart) {
    if (start !== current || !start.granted || start.forwarded || !ready) return
    clearTimeout(start.waitTimer)
    start.forwarded = true
    try {
      send(audioRequests.micStart, { turnId: start.turnId })
    } catch (error) {
      log(`[audio] mic start failed: ${errorName(error)}`)
      dropStart()
      micError.emitSoon(start.turnId, 'failed')
    }
  }

  function waitForPage(start: MicStart) {
    if (start.waitTimer !== undefined) return
    log('[audio] mic start waits for the audio window')
    start.waitTimer = setTimeout(() => {
      start.waitTimer = undefined
      if (start !== current || start.forwarded || ready) return
      log('[audio] mic start failed: the audio window was not ready in time')
      failStart(start, 'failed')
    }, MIC_WINDOW_WAIT_MS)
  }

  async function checkAccess(start: MicStart) {
    const allowed = await ensureMicAccess()
    lastAllowed = allowed
    if (start !== current) return
    if (!allowed) {
      if (start.forwarded) trySend(audioRequests.micStop, { turnId: start.turnId })
      failStart(start, 'denied')
    } else if (!start.granted) {
      start.granted = true
      if (ready) forward(start)
      else waitForPage(start)
    }
  }

  /** Nobody else is left to end an answer whose page died or was loaded anew. */
  function endLostAnswer() {
    if (playTurn === undefined) return
    const turnId = playTurn
    playTurn = undefined
    playEnded.emit(turnId, true)
  }

  return {
    micStart(id: number) {
      if (current) {
        const previous = current
        closeStart(previous)
        dropStart()
      }
      const start: MicStart = { turnId: id, granted: lastAllowed, forwarded: false }
      current = start
      if (!ready) waitForPage(start)
      // Reading the permission can hold up the core for tens of milliseconds, and the first words are being said.
      forward(start)
      void checkAccess(start)
    },
    micStop(id: number) {
      if (current?.turnId === id) closeStart(current)
    },
    onMicChunk: micChunk.on,
    onMicLevel: micLevel.on,
    onMicStopped: micStopped.on,
    onMicError: micError.on,

    playBegin(turnId: number) {
      if (ready && trySend(audioRequests.playBegin, { turnId })) {
        playTurn = turnId
        return
      }
      playTurn = undefined
      log('[audio] play begin refused: the audio window is not available')
      playEnded.emitSoon(turnId, true)
    },
    playChunk(turnId: number, mp3: Uint8Array) {
      if (!ready) return
      if (mp3.length === 0) log('[audio] play chunk refused: size')
      for (let at = 0; at < mp3.length; at += MAX_MP3_BYTES) {
        // A copy, because a view would take the whole network buffer behind it along.
        const piece = new Uint8Array(mp3.subarray(at, at + MAX_MP3_BYTES))
        trySend(audioRequests.playChunk, { turnId, mp3: piece })
      }
    },
    playSentence(turnId: number, index: number, text: string) {
      if (ready) trySend(audioRequests.playSentence, { turnId, index, text })
    },
    playEnd(turnId: number) {
      if (ready) trySend(audioRequests.playEnd, { turnId })
    },
    playStop() {
      playTurn = undefined
      if (ready) trySend(audioRequests.playStop, true)
    },
    onPlayStarted: playStarted.on,
    onPlayCaption: playCaption.on,
    onPlayProgress: playProgress.on,
    onPlayEnded: playEnded.on,

    earcon(name: EarconName) {
      if (ready) trySend(audioRequests.earcon, { name })
    },
    refreshMicDevices() {
      trySend(audioRequests.listMics, true)
    },

    /** The page's process is gone; the page loader starts another, which will say that it is ready. */
    windowLost() {
      ready = false
      endLostAnswer()
      if (current?.forwarded) failStart(current, 'failed')
      else if (current?.granted) waitForPage(current)
    },
    /** What the page reports. */
    fromWindow: {
      ready({ canReadMic }: AudioReady) {
        ready = true
        if (!canReadMic) log('[audio] the audio window cannot read the microphone: MediaStreamTrackProcessor')
        endLostAnswer()
        if (current?.forwarded) failStart(current, 'failed')
        else if (current) forward(current)
      },
      micChunk: ({ turnId, pcm }: MicChunk) => micChunk.emit(turnId, pcm),
      micLevel: ({ turnId, level }: MicLevel) => micLevel.emit(turnId, level),
      micStopped({ turnId, gaps = 0, speechDb, gainDb }: MicStopped) {
        if (gaps > 0) log(`[audio] turn ${turnId}: ${gaps} gaps in the microphone input`)
        if (speechDb !== undefined && gainDb !== undefined) {
          log(`[audio] turn ${turnId}: voice ${speechDb} dBFS, gain ${gainDb < 0 ? '' : '+'}${gainDb} dB`)
        }
        if (current?.turnId === turnId) dropStart()
        micStopped.emit(turnId)
      },
      micError({ turnId, reason }: MicError) {
        if (current?.turnId === turnId) dropStart()
        micError.emit(turnId, reason)
      },
      playStarted({ turnId }: TurnMessage) {
        if (turnId === playTurn) playStarted.emit(turnId)
      },
      playCaption({ turnId, text, index }: PlayCaption) {
        if (turnId === playTurn) playCaption.emit(turnId, text, index)
      },
      playProgress({ turnId, seconds }: PlayProgress) {
        if (turnId === playTurn) playProgress.emit(turnId, seconds)
      },
      playEnded({ turnId, broken }: PlayEnded) {
        if (turnId === playTurn) playTurn = undefined
        playEnded.emit(turnId, broken)
      },
    },
  }
}
