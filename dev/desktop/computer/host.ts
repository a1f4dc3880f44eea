import { join } from 'node:path'

/** The system that really runs here; the core is told another one, see register.ts. */
export const hostPlatform = process.platform

/** What the core believes to run on. */
export const appPlatform: 'darwin' | 'win32' = process.env.TOVRANE_DESKTOP_PLATFORM === 'win32' ? 'win32' : 'darwin'

/** `TOVRANE_DESKTOP_INSTALLED=1` has the app take itself for an installed one: it updates itself and reads no switches. */
export const isInstalled = process.env.TOVRANE_DESKTOP_INSTALLED === '1'

/** What Electron adds to the process object. */
export const electronProcess = {
  type: 'browser',
  resourcesPath: join(process.cwd(), 'build'),
  // What most people have. Up to 26 macOS shows protected windows in screen captures.
  getSystemVersion: () => process.env.TOVRANE_DESKTOP_VERSION ?? (appPlatform === 'darwin' ? '26.1' : '10.0.22631'),
}

/** `TOVRANE_DESKTOP_HEADLESS=1` keeps tests off the screen of whoever runs them. */
export function hasDisplay(): boolean {
  if (process.env.TOVRANE_DESKTOP_HEADLESS === '1') return false
  return hostPlatform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

/** As a tag such as "en-US". The browser, and so every page, has it from there too. */
export function systemLanguage(): string {
  return (process.env.LANG ?? 'en-US').split('.')[0]?.replace('_', '-') ?? 'en-US'
}
