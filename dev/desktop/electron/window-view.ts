import type { Rect, SurfaceView } from '../computer/page-messages'
import { displayMatching, screen } from '../computer/screen'
import { frontOf } from '../computer/surfaces'

/** How a new window stands on the desktop. */
export function viewOf(id: number, options: Electron.BrowserWindowConstructorOptions): SurfaceView {
  const bounds = placed(options)
  return {
    id,
    name: '',
    sample: false,
    title: options.title ?? 'Electron',
    url: '',
    load: 0,
    bounds,
    scaleFactor: displayMatching(bounds).scaleFactor,
    z: frontOf(options.alwaysOnTop ? 'floating' : 'normal'),
    visible: options.show ?? true,
    pageVisible: true,
    opacity: options.opacity ?? 1,
    clickThrough: false,
    forwardsMoves: false,
    focusable: options.focusable ?? true,
    front: false,
    movable: options.movable ?? true,
    shadow: options.hasShadow ?? true,
    background: options.transparent ? 'transparent' : (options.backgroundColor ?? '#fff'),
    frame: frameOf(options),
    buttonsAt: options.trafficLightPosition ?? null,
    panel: options.type === 'panel',
  }
}

export function wholeRect({ x, y, width, height }: Rect): Rect {
  return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) }
}

function placed({ x, y, width = 800, height = 600 }: Electron.BrowserWindowConstructorOptions): Rect {
  if (x !== undefined && y !== undefined) return wholeRect({ x, y, width, height })
  // In the middle, and no larger than the room there is.
  const { workArea } = screen.getPrimaryDisplay()
  const size = { width: Math.min(width, workArea.width), height: Math.min(height, workArea.height) }
  return wholeRect({ x: workArea.x + (workArea.width - size.width) / 2, y: workArea.y + (workArea.height - size.height) / 2, ...size })
}

function frameOf({ frame = true, titleBarStyle }: Electron.BrowserWindowConstructorOptions): SurfaceView['frame'] {
  if (!frame) return 'none'
  return titleBarStyle && titleBarStyle !== 'default' ? 'buttons' : 'title'
}
