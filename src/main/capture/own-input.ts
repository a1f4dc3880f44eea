import { BrowserWindow, screen } from 'electron'
import type { Point } from '../../shared/geometry'
import { reachableOwnWindows } from '../capture'
import type { UserInputKind } from '../input'

/**
 * Whether the person did something in the app's own windows. Keys go to the window that has the keyboard, clicks and the
 * wheel to the one under the pointer.
 */
export function isOwnInput(kind: UserInputKind, at: Point | undefined): boolean {
  if (kind === 'key' || kind === 'command') return BrowserWindow.getFocusedWindow() !== null
  return reachableOwnWindows(at ?? screen.getCursorScreenPoint()).length > 0
}
