import type { CaptureResult } from '../../shared/dev-messages'
import { CaptureError, captureScreens, encodeForModel, guideFullEdge } from '../capture'
import { showInDevWindow } from './dev-window'

/** Shows the developer what the server would get of the screen. */
export async function runCaptureTest(): Promise<void> {
  showInDevWindow(await capture().catch(failure))
}

async function capture(): Promise<CaptureResult> {
  const startedAt = performance.now()
  const [shot] = await captureScreens()
  const hiddenMs = Math.round(performance.now() - startedAt)
  const { header, jpeg } = await encodeForModel(shot, `dev-${shot.capturedAt}`, guideFullEdge(shot.display))
  const { displayId, width, height } = header
  console.info(`[dev] capture test: display ${displayId}, image ${width}x${height}, windows hidden ${hiddenMs} ms`)
  const dataUrl = `data:image/jpeg;base64,${Buffer.from(jpeg).toString('base64')}`
  return { ok: true, header, hiddenMs, jpegBytes: jpeg.length, dataUrl }
}

function failure(error: unknown): CaptureResult {
  const reason = error instanceof CaptureError ? error.code : error instanceof Error ? error.message : 'unknown error'
  console.error(`[dev] capture test failed: ${reason}`)
  return { ok: false, error: reason }
}
