import { imageId, imageRefOf, type DisplayInfo, type TurnId } from '@tovrane/protocol'
import type { Rect } from '../../../shared/geometry'
import { CaptureError } from '../../capture'
import { pause } from '../../clock'
import { errorName } from '../../events'
import { landed, type Landed } from './landing'
import type { GuidePorts, ScreenLook } from './ports'
import { areaOf, type ScreenPrint } from './screen-print'
import type { SettleWatch } from './settle-watch'
import { grown, HIT_MARGIN_PT, type WalkStep } from './step'

const TURN_TRIES = 20
const BETWEEN_TRIES_MS = 100
const UNDECIDED_POLL_MS = 100

/** A display before the person acted; without a print when nobody could look at it unnoticed. */
export interface ScreenBefore {
  readonly display: DisplayInfo
  readonly print: Promise<ScreenPrint | null>
}

export function seeBefore({ prints, look }: Pick<GuidePorts, 'prints' | 'look'>, display: DisplayInfo): ScreenBefore {
  const see = async () => (prints?.on() ? (await look(display)).print() : null)
  return { display, print: see().catch(() => null) }
}

interface CheckDeps {
  ports: Pick<GuidePorts, 'beginAnswerTurn' | 'endAnswerTurn' | 'look' | 'sendImage' | 'send' | 'log'>
  step: WalkStep
  /** Where the step is by now. */
  place: { readonly display: DisplayInfo; readonly target: Rect }
  before: ScreenBefore | null
  actedAt: number
  /** Null when nothing new is to come: the first picture shows it. */
  settle: SettleWatch | null
  /** The step was only to be looked at. */
  isLook: boolean
  /** The server judges in this turn. One that comes to nothing is ended. */
  begun(turnId: TurnId): void
  /** A picture is about to be taken. */
  looking(turnId: TurnId): void
  isWanted(): boolean
  /** The person holds the talk chord: a question would end the walkthrough, a tap means nothing. */
  isUndecided(): boolean
}

/** Shows the server what the person did. Answers whether there was a turn for it. */
export async function checkStep(deps: CheckDeps): Promise<boolean> {
  const { ports, step, actedAt, settle, begun, isWanted } = deps
  // Most clicks open nothing, and are not kept waiting.
  if (settle?.expectsWindows) {
    await settle.done
    const windows = settle.changed ? 'changed' : 'still the same'
    ports.log(`[guide] step ${step.number}: windows ${windows}, ${ms(performance.now() - actedAt)} after the act`)
  }
  const turnId = await findAnswerTurn(deps)
  if (turnId === null) return false
  if (!isWanted()) {
    ports.endAnswerTurn(turnId, false)
    return true
  }
  begun(turnId)
  const outcome = await sendCheck(turnId, deps)
  if (outcome !== 'sent') ports.endAnswerTurn(turnId, outcome === 'partly')
  return true
}

/** Whatever else is being said may have to end first. */
async function findAnswerTurn({ ports, isWanted }: CheckDeps): Promise<TurnId | null> {
  for (let tries = 0; isWanted(); tries++) {
    const turnId = ports.beginAnswerTurn()
    if (turnId !== null || tries === TURN_TRIES) return turnId
    await pause(BETWEEN_TRIES_MS)
  }
  return null
}

/** "partly": the server has heard something of it, and waits. */
async function sendCheck(turnId: TurnId, deps: CheckDeps): Promise<'sent' | 'partly' | 'nothing'> {
  const { ports, step, actedAt, isLook, isWanted } = deps
  const log = (line: string) => ports.log(`[guide] ${line}`)
  const startedAt = performance.now()
  const result = await lookAfterAct(turnId, deps, log)
  while (isWanted() && deps.isUndecided()) await pause(UNDECIDED_POLL_MS)
  if (!result || !isWanted()) return 'nothing'

  const image = await result.look.encode(imageId(turnId, 'full')).catch(() => null)
  if (!isWanted()) return 'nothing'
  if (!image) {
    log(`turn ${turnId}: images failed`)
    return 'nothing'
  }
  const now = performance.now()
  log(`step ${step.number}: captured ${ms(result.look.takenAt - actedAt)} after the act, capture and encode ${ms(now - startedAt)}`)

  const screen = imageRefOf(image.header)
  const isFrameSent = ports.sendImage(image.header, image.jpeg)
  const isSent =
    isFrameSent &&
    ports.send({
      type: 'step.done',
      turnId,
      stepId: step.id,
      before: screen,
      after: screen,
      screen,
      ...(result.changed !== undefined && { screenChanged: result.changed }),
      ...(isLook && { looked: true }),
    })
  log(isSent ? `turn ${turnId}: step ${step.number} sent for checking` : `turn ${turnId}: step.done not sent`)
  if (isSent) return 'sent'
  return isFrameSent ? 'partly' : 'nothing'
}

async function lookAfterAct(turnId: TurnId, deps: CheckDeps, log: (line: string) => void): Promise<Landed | null> {
  const { ports, step, place, before, actedAt, settle, looking, isWanted } = deps
  const { display, target } = place
  try {
    return await landed({
      look(): Promise<ScreenLook> {
        looking(turnId)
        return ports.look(display)
      },
      before: before?.display.id === display.id ? await before.print : null,
      area: areaOf(grown(target, HIT_MARGIN_PT), display.bounds),
      actedAt,
      once: !settle,
      isWanted,
      log: (line) => log(`step ${step.number}: ${line}`),
    })
  } catch (error) {
    if (isWanted()) log(`turn ${turnId}: capture failed: ${error instanceof CaptureError ? error.code : errorName(error)}`)
    return null
  }
}

const ms = (time: number) => `${Math.round(time)} ms`
