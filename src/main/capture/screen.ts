import { app, BrowserWindow, desktopCapturer, screen, systemPreferences } from 'electron'
import { contentProtectionEnabled } from '../run'
import { hideForCapture, hidesWindowsForCapture, recordingMode, showAfterCapture, toDisplayInfo } from '../windows'
import { hidesForUnprotected, watchesPrints } from './hide-rule'
import { createScreenCapture } from './screen-capture'

const HIDES_WINDOWS =
  !contentProtectionEnabled(process.env, app.isPackaged) ||
  hidesWindowsForCapture(process.platform, process.getSystemVersion())

/** Whether this run can look at the screen again and again without its windows blinking. */
export const CAPTURE_WATCHES_PRINTS = watchesPrints(process.platform, HIDES_WINDOWS)

/** Whether it can now: while the app shows in recordings, it would see itself. */
export const captureWatchesPrints = () => CAPTURE_WATCHES_PRINTS && !recordingMode.on()

/** Whether the system lets the app see the screen, and read the titles of other apps' windows. */
export const canSeeScreen = () =>
  process.platform !== 'darwin' || systemPreferences.getMediaAccessStatus('screen') === 'granted'

export const { captureDisplay, captureScreens, captureWatchPrint, captureBusy, onCaptureDenied } = createScreenCapture({
  accessGranted: canSeeScreen,
  displays: () => screen.getAllDisplays().map(toDisplayInfo),
  pointer: () => screen.getCursorScreenPoint(),
  sources: (thumbnailSize) => desktopCapturer.getSources({ types: ['screen'], thumbnailSize }),
  mustHide: () => !recordingMode.on() && (HIDES_WINDOWS || unprotectedWindowShows()),
  hideWindows: hideForCapture,
  showWindows: showAfterCapture,
})

function unprotectedWindowShows(): boolean {
  const windows = BrowserWindow.getAllWindows().filter((window) => !window.isDestroyed())
  return hidesForUnprotected(
    process.platform,
    windows.map((window) => ({ shown: window.isVisible(), isProtected: window.isContentProtected() })),
  )
}
