import { app, BrowserWindow } from 'electron'

/**
 * Windows: without graphics acceleration, as over remote desktop and in virtual machines, Chromium draws see-through
 * windows in a way that Windows refuses for good once a window was given an opacity. It then stays empty.
 */
let isAccelerated = false

// Known only from then on, which may be before the first window.
app.on('gpu-info-update', () => {
  const was = isAccelerated
  isAccelerated = app.getGPUFeatureStatus().gpu_compositing === 'enabled'
  if (process.platform !== 'win32' || was || !isAccelerated) return
  for (const window of BrowserWindow.getAllWindows()) drawInLayers(window)
})

export const opacityWorks = () => process.platform !== 'win32' || isAccelerated

/** Does nothing where it would leave the window empty. One that is out of sight comes back in any case. */
export function setOpacity(window: BrowserWindow, opacity: number): void {
  if (opacityWorks() || window.getOpacity() < 1) window.setOpacity(opacity)
}

/** On Windows a window that has an opacity stays protected from captures also after it was hidden. */
export function drawInLayers(window: BrowserWindow): void {
  if (process.platform === 'win32') setOpacity(window, window.getOpacity())
}
