import {
  CaptureError,
  captureScreens,
  encodeCrop,
  encodeForModel,
  guideFullEdge,
  type Screens,
} from '../capture'
import { AskSender, type AskSenderPorts } from '../questions'
import type { ProtocolClient } from '../net'
import { getSettings } from '../settings'
import { TurnCaptures } from './turn/captures'

interface QuestionDeps extends Pick<AskSenderPorts, 'practice' | 'board' | 'questions' | 'log' | 'context'> {
  client: ProtocolClient | null
  /** A test run never looks at the screen. */
  seesScreen: boolean
}

/** The questions and their screenshots. */
export function createQuestions({ client, seesScreen, ...ports }: QuestionDeps) {
  const captures = new TurnCaptures<Screens>({
    capture: () => (seesScreen ? captureScreens() : Promise.reject(new CaptureError('no_source'))),
    log: ports.log,
  })
  const asks = new AskSender({
    ...ports,
    async waitCapture(turnId, timeoutMs) {
      const capture = await captures.wait(turnId, timeoutMs)
      return capture && (captures.take(turnId) ?? null)
    },
    captureNow: () => captures.captureNow(),
    encodeFull: (capture, id) => encodeForModel(capture, id, guideFullEdge(capture.display)),
    encodeCrop: (capture, rect, full, id) => encodeCrop(capture, rect, full, id),
    sendImage: (header, jpeg) => client?.sendImage(header, jpeg) ?? false,
    send: (message) => client?.send(message) ?? false,
    uiLang: () => getSettings().voice.uiLang,
  })
  return { captures, asks }
}
