export { audioWindowGaveUp, createAudioWindow, isAudioWindow } from './audio'
export { giveFocusBack, keepHomeBehind, onWindowsShown } from './app-focus'
export { onAppHide } from './app-hide'
export { applyFloatingBehavior, applyHomeBehavior, applyPanelBehavior, setClickThrough } from './behavior'
export { centeredBounds, centerIn, resizedBounds } from './bounds'
export { onDisplaysChanged, toDisplayInfo } from './displays'
export { senderEntry, windowEntryOf } from './entries'
export { traceWindow } from './focus-trace'
export { hideForCapture, showAfterCapture } from './for-capture'
export { loadRenderer, PAGE_SERVER, type PageQuery } from './load-page'
export {
  composerWindowOptions,
  DEV_WINDOW_BACKGROUND,
  devWindowOptions,
  FLOATING_LEVEL,
  homeWindowOptions,
  notchWindowOptions,
  type Size,
} from './options'
export { createCheckWindow, createOverlayWindows, keepOverlayPlaced, overlayPlacementOf, type OverlayWindows } from './overlay'
export { hurryPage, onPageLost, recoverPage } from './page-recovery'
export { setOpacity } from './opacity'
export { ownWindowsAt, takesMouseAt } from './own-presses'
export { boundsText, createPlacementKeeper, createRecheck, placeWindow, sameBounds } from './placement'
export { concealWindow, focusWindow, revealWindow } from './presence'
export { hidesWindowsForCapture } from './protection'
export { recordingMode } from './recording-mode'
export { keepFloatingAbove, keepOnTop } from './stacking'
export { yieldToSystemPrompt } from './prompt-yield'
