import { audioReports } from '../../shared/audio-messages'
import type { PageMessage } from '../../shared/messages'
import { downmix, floatToS16le, levelOfPcm, PcmChunker, Resampler, SpeechGain } from './dsp'
import { errorKind, micErrorReason, type MicFrame, type OpenMicrophone } from './microphone'

/** How long a stopped microphone's queued frames are waited for. */
const DRAIN_MS = 200

interface MicCapturePorts {
  open(): Promise<OpenMicrophone>
  send<T extends {}>(report: PageMessage<T>, payload: T): void
  /** The turn's first frame is in. */
  onRunning?(turnId: number): void
  /** The turn's final report was sent. */
  onEnded?(turnId: number): void
}

/**
 * Records for one turn at a time. Every start ends with exactly one final report: stopped, also when it was replaced
 * or had not opened yet, or an error when it failed by itself.
 */
export class MicCapture {
  readonly #ports: MicCapturePorts
  #current: CaptureSession | undefined

  constructor(ports: MicCapturePorts) {
    this.#ports = ports
  }

  start(turnId: number): void {
    this.#stopCurrent()
    const session = new CaptureSession(turnId, {
      ...this.#ports,
      onEnded: () => {
        if (this.#current === session) this.#current = undefined
        this.#ports.onEnded?.(turnId)
      },
    })
    this.#current = session
    void session.run()
  }

  stop(turnId: number): void {
    if (this.#current?.turnId === turnId) this.#stopCurrent()
  }

  /** The session drains on its own while the next one may already open. */
  #stopCurrent() {
    const session = this.#current
    this.#current = undefined
    session?.stop()
  }
}

class CaptureSession {
  readonly turnId: number
  readonly #ports: MicCapturePorts
  readonly #gain = new SpeechGain()
  readonly #chunker = new PcmChunker()
  #resampler: Resampler | undefined
  #mic: OpenMicrophone | undefined
  #running = false
  #stopping = false
  #closed = false
  #drainTimer: ReturnType<typeof setTimeout> | undefined
  /** Where the next frame should begin. */
  #nextUs: number | undefined
  #gaps = 0

  constructor(turnId: number, ports: MicCapturePorts) {
    this.turnId = turnId
    this.#ports = ports
  }

  async run() {
    try {
      this.#mic = await this.#ports.open()
    } catch (error) {
      if (this.#stopping) this.#report()
      else this.#fail(micErrorReason(errorKind(error)))
      return
    }
    if (this.#stopping) this.#report()
    else await this.#read(this.#mic)
  }

  stop() {
    this.#stopping = true
    if (!this.#mic) return
    this.#mic.close()
    this.#drainTimer = setTimeout(() => this.#finish(), DRAIN_MS)
  }

  async #read(mic: OpenMicrophone) {
    try {
      for (let frame = await mic.read(); frame && !this.#closed; frame = await mic.read()) this.#process(frame)
    } catch {
      return this.#inputOver('failed')
    }
    // The stream of a microphone that nobody stopped ends when the device goes away.
    this.#inputOver('no_device')
  }

  #inputOver(reason: 'failed' | 'no_device') {
    if (this.#closed) return
    if (this.#stopping) this.#finish()
    else this.#fail(reason)
  }

  #process({ channels, sampleRate, timestampUs }: MicFrame) {
    if (!this.#running) {
      this.#running = true
      if (!this.#stopping) this.#ports.onRunning?.(this.turnId)
    }
    const mono = downmix(channels)
    const durationUs = (mono.length / sampleRate) * 1_000_000
    if (this.#nextUs !== undefined && timestampUs - this.#nextUs > durationUs / 2) this.#gaps++
    this.#nextUs = timestampUs + durationUs

    if (this.#resampler && this.#resampler.inRate !== sampleRate) {
      this.#lift(this.#resampler.flush())
      this.#resampler = undefined
    }
    this.#resampler ??= new Resampler(sampleRate)
    this.#lift(this.#resampler.push(mono))
  }

  #lift(samples: Float32Array) {
    this.#sendSamples(this.#gain.push(samples))
  }

  #sendSamples(samples: Float32Array) {
    for (const pcm of this.#chunker.push(floatToS16le(samples))) {
      this.#ports.send(audioReports.micChunk, { turnId: this.turnId, pcm })
      this.#ports.send(audioReports.micLevel, { turnId: this.turnId, level: levelOfPcm(pcm) })
    }
  }

  /** Brings out what the stages still hold, each into the next. */
  #finish() {
    if (this.#closed) return
    if (this.#resampler) this.#lift(this.#resampler.flush())
    this.#sendSamples(this.#gain.flush())
    const pcm = this.#chunker.flush()
    if (pcm) this.#ports.send(audioReports.micChunk, { turnId: this.turnId, pcm })
    this.#report()
  }

  #report() {
    this.#close()
    const { speechDb, gainDb } = this.#gain.stats()
    this.#ports.send(audioReports.micStopped, {
      turnId: this.turnId,
      ...(this.#gaps > 0 && { gaps: this.#gaps }),
      ...(speechDb !== undefined && { speechDb: Math.round(speechDb), gainDb: Math.round(gainDb) }),
    })
    this.#ports.onEnded?.(this.turnId)
  }

  #fail(reason: 'denied' | 'no_device' | 'failed') {
    this.#close()
    this.#ports.send(audioReports.micError, { turnId: this.turnId, reason })
    this.#ports.onEnded?.(this.turnId)
  }

  #close() {
    this.#closed = true
    clearTimeout(this.#drainTimer)
    this.#mic?.release()
  }
}
