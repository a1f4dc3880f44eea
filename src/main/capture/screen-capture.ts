import type { DisplayInfo } from '@tovrane/protocol'
import { displayForPoint } from '../../shared/displays'
import type { Point, Size } from '../../shared/geometry'
import { inTime, pause } from '../clock'
import { createEmitter } from '../events'
import { CaptureError, type Capture, type ScreenImage, type Screens } from './capture'
import { nativeSizeOf } from './geometry'

/** Until the windows that were just hidden are off the screen. */
const HIDE_SETTLE_MS = 32
/** The system takes 200 to 400 ms. Electron waits up to 3 s for a display without a picture, and gives the others then. */
export const CAPTURE_TIMEOUT_MS = 3500

/** What the system shows of one display. */
export interface ScreenSource {
  /** May be empty. */
  readonly display_id: string
  readonly thumbnail: ScreenImage
}

export interface ScreenCapturePorts {
  /** Whether the system lets the app see the screen. */
  accessGranted(): boolean
  displays(): readonly DisplayInfo[]
  pointer(): Point
  sources(size: Size): Promise<readonly ScreenSource[]>
  /** Whether the app's own windows would be in the picture now, and must not be. */
  mustHide(): boolean
  hideWindows(): void
  showWindows(): void
}

export interface ScreenCapture {
  captureDisplay(display: DisplayInfo): Promise<Capture>
  /** All displays, first the one that the pointer is on when this capture's turn comes. */
  captureScreens(): Promise<Screens>
  /** A small picture. Never hides a window. */
  captureWatchPrint(display: DisplayInfo, size: Size): Promise<Capture>
  /** Whether a capture runs or waits. */
  captureBusy(): boolean
  /** Hears of every capture that failed because the screen may not be read. */
  onCaptureDenied(listener: () => void): () => void
}

/** The one way to the screen. Captures run one after the other, so that none sees windows that another one shows again. */
export function createScreenCapture(ports: ScreenCapturePorts): ScreenCapture {
  const denied = createEmitter<[]>({ onThrow: (name) => console.error(`[capture] listener failed: ${name}`) })
  let last: Promise<unknown> = Promise.resolve()
  let open = 0

  async function inTurn<T>(capture: () => Promise<T>): Promise<T> {
    open++
    const turn = last.then(capture)
    last = turn.catch(() => {})
    try {
      return await turn
    } finally {
      open--
    }
  }

  function deny(code: 'permission' | 'empty'): CaptureError {
    denied.emit()
    return new CaptureError(code)
  }

  async function captureNow(display: DisplayInfo, size = nativeSizeOf(display), hide = ports.mustHide()): Promise<Screens> {
    if (!ports.accessGranted()) throw deny('permission')
    try {
      if (hide) {
        ports.hideWindows()
        await pause(HIDE_SETTLE_MS)
      }
      const sources = await inTime(CAPTURE_TIMEOUT_MS, ports.sources(size), () => new CaptureError('timeout'))
      const displays = ports.displays()
      const capturedAt = Date.now()
      const captureOf = (display: DisplayInfo) => {
        const image = findSourceForDisplay(sources, display, displays)?.thumbnail
        return image ? [{ display, image, capturedAt }] : []
      }
      const [looked] = captureOf(display)
      if (!looked) throw new CaptureError('no_source')
      if (looked.image.isEmpty()) throw deny('empty')
      return [looked, ...displays.flatMap(captureOf).filter(({ image }) => !image.isEmpty())]
    } finally {
      if (hide) ports.showWindows()
    }
  }

  return {
    captureDisplay: (display) => inTurn(async () => (await captureNow(display))[0]),
    captureScreens: () =>
      inTurn(async () => {
        const displays = ports.displays()
        const display = displayForPoint(ports.pointer(), displays)
        // With its lid closed a computer may have no display at all.
        if (!display) throw new CaptureError('no_source')
        return captureNow(display, readableSize(display, displays))
      }),
    captureWatchPrint: (display, size) => inTurn(async () => (await captureNow(display, size, false))[0]),
    captureBusy: () => open > 0,
    onCaptureDenied: denied.on,
  }
}

/** The display's own pixels, or more where a larger display beside it would be too small to read. */
function readableSize(display: DisplayInfo, displays: readonly DisplayInfo[]): Size {
  const sizes = [nativeSizeOf(display), ...displays.map(({ bounds }) => bounds)]
  return { width: Math.max(...sizes.map(({ width }) => width)), height: Math.max(...sizes.map(({ height }) => height)) }
}

/** A source without a display's id stands for the display at the same place of the list. */
export function findSourceForDisplay<Source extends { readonly display_id: string }>(
  sources: readonly Source[],
  display: DisplayInfo,
  allDisplays: readonly DisplayInfo[],
): Source | undefined {
  const named = sources.find(({ display_id }) => display_id !== '' && display_id === display.id)
  const atPlace = sources[allDisplays.findIndex(({ id }) => id === display.id)]
  return named ?? (atPlace?.display_id === '' ? atPlace : undefined)
}
