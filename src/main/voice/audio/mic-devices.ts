import { micDevicesReport, micDevicesState } from '../../../shared/audio-messages'
import type { CoreMessage } from '../../../shared/messages'
import { sameMicDevices, type MicDeviceList } from '../../../shared/mic-devices'
import { stopAll } from '../../events'
import { answerPage, onPageMessage } from '../../messages'

interface MicDevicesPorts {
  sendToHome<T extends {}>(message: CoreMessage<T>, payload: T): void
  /** Has the audio page list the microphones again. */
  askAudio(): void
}

/** Keeps the list of microphones that the audio page reports, and gives it to Home. */
export function startMicDevices({ sendToHome, askAudio }: MicDevicesPorts): { stop(): void } {
  let known: MicDeviceList = { devices: [] }
  const stops = [
    onPageMessage(micDevicesReport, (list) => {
      if (sameMicDevices(known, list)) return
      known = list
      sendToHome(micDevicesState.changed, known)
    }),
    answerPage(micDevicesState, () => {
      askAudio()
      return known
    }),
  ]
  return {
    stop() {
      stopAll(stops)
    },
  }
}
