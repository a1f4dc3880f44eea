import { load, proto } from 'koffi'
import type { WindowLister } from './window-lister'

proto('int Visit(intptr_t window, intptr_t extra)')
const user32 = load('user32.dll')
const EnumWindows = user32.func('int EnumWindows(Visit *visit, intptr_t extra)')
const EnumChildWindows = user32.func('int EnumChildWindows(intptr_t parent, Visit *visit, intptr_t extra)')
const GetForegroundWindow = user32.func('intptr_t GetForegroundWindow()')
const IsWindowVisible = user32.func('int IsWindowVisible(intptr_t window)')
const IsIconic = user32.func('int IsIconic(intptr_t window)')
const GetWindowLongW = user32.func('int GetWindowLongW(intptr_t window, int index)')
const GetWindowRect = user32.func('int GetWindowRect(intptr_t window, void *edges)')
const GetWindowThreadProcessId = user32.func('uint32_t GetWindowThreadProcessId(intptr_t window, void *process)')
const GetWindowTextW = user32.func('int GetWindowTextW(intptr_t window, void *text, int length)')
const GetClassNameW = user32.func('int GetClassNameW(intptr_t window, void *name, int length)')
const DwmGetWindowAttribute = load('dwmapi.dll').func('int DwmGetWindowAttribute(intptr_t window, int attribute, void *value, int size)')
const kernel32 = load('kernel32.dll')
const OpenProcess = kernel32.func('intptr_t OpenProcess(uint32_t access, int inherit, uint32_t process)')
const QueryFullProcessImageNameW = kernel32.func('int QueryFullProcessImageNameW(intptr_t process, uint32_t flags, void *path, void *length)')
const CloseHandle = kernel32.func('int CloseHandle(intptr_t handle)')
const version = load('version.dll')
const GetFileVersionInfoSizeW = version.func('uint32_t GetFileVersionInfoSizeW(const char16_t *path, void *unused)')
const GetFileVersionInfoW = version.func('int GetFileVersionInfoW(const char16_t *path, uint32_t unused, uint32_t size, void *info)')

const EXTENDED_STYLE = -20
/** Toolbars, menus and the desktop itself; and what lets the pointer through, such as a browser's tooltips. */
const NO_WINDOW = 0x80 | 0x20
const CLOAKED = 14
const QUERY_LIMITED = 0x1000
const MAX_LENGTH = 1024

/**
 * The windows of Windows in the form of get-windows, which leaves out each window with a dialog open, and the dialog as
 * well. Nothing here asks another program, which may hang.
 */
export const systemWindows = {
  activeWindow: async () => describe(GetForegroundWindow()),
  async openWindows() {
    const windows: object[] = []
    EnumWindows((window: number) => {
      const found = isSeen(window) && describe(window)
      if (found) windows.push(found)
      return 1
    }, 0)
    return windows
  },
} satisfies WindowLister

/** Apps that sleep and windows on other desktops are cloaked: visible for every program but the person. */
function isSeen(window: number): boolean {
  if (!IsWindowVisible(window) || IsIconic(window) || GetWindowLongW(window, EXTENDED_STYLE) & NO_WINDOW) return false
  const cloaked = Buffer.alloc(4)
  return DwmGetWindowAttribute(window, CLOAKED, cloaked, 4) !== 0 || cloaked.readInt32LE() === 0
}

function describe(window: number): object | null {
  const edges = Buffer.alloc(16)
  GetWindowRect(window, edges)
  const [x, y] = [edges.readInt32LE(0), edges.readInt32LE(4)]
  const [width, height] = [edges.readInt32LE(8) - x, edges.readInt32LE(12) - y]
  if (width <= 0 || height <= 0) return null
  const processId = processOf(window)
  const own = pathOf(processId)
  // A driver's or a service's own, which nobody may ask. Counted as unknown it would forbid every picture.
  if (own === '') return null
  const path = (own.endsWith('\\ApplicationFrameHost.exe') && insideOf(window, processId)) || own
  const kind = readText((text) => GetClassNameW(window, text, MAX_LENGTH))
  return {
    id: window | 0,
    title: readText((text) => GetWindowTextW(window, text, MAX_LENGTH)),
    // Of a program in a console only its window tells that it reads lines.
    owner: { processId, name: nameOf(path), path, bundleId: kind === 'ConsoleWindowClass' ? kind : '' },
    bounds: { x, y, width, height },
  }
}

/** Apps from the Store live in a frame that is another program's. */
function insideOf(frame: number, host: number): string {
  let path = ''
  EnumChildWindows(
    frame,
    (window: number) => {
      const process = processOf(window)
      if (process !== host) path = pathOf(process)
      return path === '' ? 1 : 0
    },
    0,
  )
  return path
}

function processOf(window: number): number {
  const process = Buffer.alloc(4)
  GetWindowThreadProcessId(window, process)
  return process.readUInt32LE()
}

function pathOf(processId: number): string {
  const process = OpenProcess(QUERY_LIMITED, 0, processId)
  if (!process) return ''
  const length = Buffer.alloc(4)
  length.writeUInt32LE(MAX_LENGTH)
  const path = readText((text) => (QueryFullProcessImageNameW(process, 0, text, length) ? length.readUInt32LE() : 0))
  CloseHandle(process)
  return path
}

/** `fill` answers how many characters it has written. */
function readText(fill: (text: Buffer) => number): string {
  const text = Buffer.alloc(MAX_LENGTH * 2)
  return text.toString('utf16le', 0, fill(text) * 2)
}

const names = new Map<string, string>()

/** As the program's file describes it. */
function nameOf(path: string): string {
  const name = names.get(path) ?? (descriptionOf(path) || path.slice(path.lastIndexOf('\\') + 1))
  names.set(path, name)
  return name
}

function descriptionOf(path: string): string {
  const size = GetFileVersionInfoSizeW(path, null)
  const info = Buffer.alloc(size)
  if (size === 0 || !GetFileVersionInfoW(path, 0, size, info)) return ''
  const key = Buffer.from('FileDescription\0', 'utf16le')
  const at = info.indexOf(key)
  // The text begins at the next multiple of four bytes.
  return at < 0 ? '' : (info.toString('utf16le', (at + key.length + 3) & ~3).split('\0')[0] ?? '')
}
