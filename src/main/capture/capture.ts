import type { DisplayInfo } from '@tovrane/protocol'
import type { Rect, Size } from '../../shared/geometry'

/** What is used of Electron's `NativeImage`. */
export interface ScreenImage {
  getSize(): Size
  isEmpty(): boolean
  crop(rect: Rect): ScreenImage
  /** Four bytes for each pixel, blue first. */
  toBitmap(): Buffer
}

/** One screenshot of one display. Whoever received it has the only hold on it. */
export interface Capture {
  readonly display: DisplayInfo
  /** At the display's own pixels, or for a small look no larger than it was asked for. */
  readonly image: ScreenImage
  /** Milliseconds since the epoch. */
  readonly capturedAt: number
}

/** One moment on every display that could be seen. The first is the one that was looked at. */
export type Screens = readonly [Capture, ...Capture[]]

/**
 * "permission": macOS does not let the app see the screen. "empty": it let the app see nothing, as it does after a grant
 * until the app starts anew. "timeout": the system did not answer. "no_source": that display is not there.
 */
export type CaptureFailure = 'permission' | 'empty' | 'timeout' | 'no_source'

export class CaptureError extends Error {
  override readonly name = 'CaptureError'

  constructor(readonly code: CaptureFailure) {
    super(`capture failed: ${code}`)
  }
}
