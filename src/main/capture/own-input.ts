import { BrowserWindow, screen } from 'electron'
import type { Point } from '../../shared/geometry'
import type { UserInputKind } from '../input'
import { reachableOwnWindows } from './own-windows'

/**
 * Whether the person did something in the app's own windows. Keys go to the window that has the keyboard, clicks and the
 * wheel to the one under the pointer.
 */
export function isOwnInput(kind: UserInputKind, at: Point | undefined): boolean {
  const isPointer = kind === 'button' || kind === 'wheel' || kind === 'move'
  return isPointer ? reachableOwnWindows(at ?? screen.getCursorScreenPoint()).length > 0 : BrowserWindow.getFocusedWindow() !== null
}
