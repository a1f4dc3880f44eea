import { screen } from 'electron'
import type { PageMessage } from '../../shared/messages'
import { overlayReports } from '../../shared/overlay-messages'
import { stopAll } from '../events'
import { onHotkeyAction } from '../input'
import { onPageMessage, sendToPage, type Sender } from '../messages'
import { keepOnTop, onDisplaysChanged, onPageLost, toDisplayInfo, type OverlayWindows } from '../windows'
import type { OverlayBridge } from './bridge'
import { createOverlayBridgeCore } from './overlay-bridge-core'

const POINTER_POLL_MS = 1000 / 60

/** Starts the core's side of the overlays. Whoever hears hotkeys after the companion has to start after it. */
export function startOverlayBridge(overlays: OverlayWindows): OverlayBridge {
  const { bridge, fromPage, ...core } = createOverlayBridgeCore({
    overlayIds: () => [...overlays.keys()],
    send(displayId, message, payload) {
      const window = overlays.get(displayId)
      if (window && !window.isDestroyed()) sendToPage(window.webContents, message, payload)
    },
    displays: () => screen.getAllDisplays().map(toDisplayInfo),
    cursor: () => screen.getCursorScreenPoint(),
    keepOnTop,
    log: (line) => console.error(line),
  })

  function displayOf(sender: Sender): string | undefined {
    for (const [id, window] of overlays) {
      if (!window.isDestroyed() && window.webContents === sender) return id
    }
    return undefined
  }

  function hear<T extends {}>(report: PageMessage<T>, handler: (displayId: string, payload: T) => void): () => void {
    return onPageMessage(report, (payload, sender) => {
      const displayId = displayOf(sender)
      if (displayId !== undefined) handler(displayId, payload)
    })
  }

  const stops = [
    onHotkeyAction(core.onHotkey),
    onPageLost((page) => {
      const displayId = displayOf(page)
      if (displayId !== undefined) fromPage.lost(displayId)
    }),
    hear(overlayReports.ready, fromPage.ready),
    hear(overlayReports.actLanded, fromPage.actLanded),
    hear(overlayReports.actUnmarked, fromPage.actUnmarked),
    hear(overlayReports.companionBusy, fromPage.companionBusy),
    hear(overlayReports.markDrawn, fromPage.markDrawn),
    hear(overlayReports.boardLaid, fromPage.boardLaid),
    hear(overlayReports.boardAlone, fromPage.boardAlone),
    // The overlays follow this first, so that a new display's overlay is there to be told.
    onDisplaysChanged(core.displaysChanged),
  ]
  const poll = setInterval(core.poll, POINTER_POLL_MS)

  return {
    ...bridge,
    stop() {
      clearInterval(poll)
      stopAll(stops)
      core.stop()
    },
  }
}
