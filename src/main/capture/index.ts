export { CaptureError, type Capture, type CaptureFailure, type ScreenImage, type Screens } from './capture'
export { encodeCrop, encodeForModel, timedEncode, type EncodedImage } from './encode'
export { followWindows, type ReadOpenWindows } from './follow-windows'
export { readFrontAppName, readFrontBundleId, readPidOfBundleId } from './front-app'
export {
  readActiveWindow,
  readQuestionWindow,
  type ActiveWindow,
  type ActiveWindowSource,
  type FrontWindow,
} from './front-window'
export { boxCenterOnImage, guideFullEdge, imageToScreenPoint, nativeSizeOf } from './geometry'
export {
  readFrontWindows,
  lastOpenWindows,
  readOpenWindows,
  windowAtPoint,
  type OpenWindow,
  type OpenWindowsRead,
  type OpenWindowsSource,
} from './open-windows'
export { isOwnInput } from './own-input'
export { reachableOwnWindows } from './own-windows'
export { loadJpegCodec, toSmallBitmap } from './pixels'
export { placeTarget, pointSquare, type PlacementRefusal } from './place-target'
export {
  CAPTURE_WATCHES_PRINTS,
  canSeeScreen,
  captureBusy,
  captureDisplay,
  captureScreens,
  captureWatchesPrints,
  captureWatchPrint,
  onCaptureDenied,
} from './screen'
export { userFrontApp, type FrontApp } from './user-app'
export { WindowBinding, type BindingView } from './window-binding'
export { loadWindowLister } from './window-lister'
