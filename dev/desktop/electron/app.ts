import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { startAccess } from '../computer/access'
import { desktop } from '../computer/desktop'
import { focus } from '../computer/focus'
import { giveUp } from '../computer/give-up'
import { hasDisplay, isInstalled, systemLanguage } from '../computer/host'
import { lastPort } from '../computer/last-port'
import { recorded } from '../computer/recorded'
import { openSamples, frontSample } from '../computer/samples'
import { desktopSize } from '../computer/screen'
import { desktopAddress } from '../computer/server'
import { tellStarter } from '../starter'
import { questions } from './access-questions'
import { BrowserWindow, windowEvents } from './browser-window'
import { InstanceLock } from './single-instance'
import { systemPreferences } from './system'
import { pageSites, type WebContents } from './web-contents'

const END_MS = 3000

class App extends EventEmitter {
  readonly isPackaged = isInstalled
  readonly name = 'Tovrane'
  readonly #paths = new Map<string, string>()
  #ready: Promise<void> | null = null
  #isReady = false
  #quitting = false
  #active = false
  #hidden: BrowserWindow[] = []
  #relaunch: string[] | null = null
  #lock: InstanceLock | null = null

  readonly dock = {
    show: async () => {},
    hide: () => {},
    isVisible: () => true,
    setIcon: (_icon: unknown) => {},
    bounce: () => 0,
  }

  constructor() {
    super()
    this.setMaxListeners(0)
    windowEvents.on('window', (window) => {
      this.emit('web-contents-created', {}, window.webContents)
      this.emit('browser-window-created', {}, window)
    })
    windowEvents.on('closed', () => {
      if (this.#quitting || BrowserWindow.getAllWindows().length > 0) return
      if (this.listenerCount('window-all-closed') === 0) this.quit()
      else this.emit('window-all-closed')
    })
    focus.on('changed', () => this.#setActive(focus.appIsActive()))
    questions.on('asks', () => this.#setActive(false))
    questions.on('answered', () => this.#setActive(focus.appIsActive()))
    desktop.on('closed', () => this.#endSoon())
    desktop.on('dockClicked', ({ surface: sample }) => {
      if (sample === null) this.emit('activate', {}, BrowserWindow.getAllWindows().some((window) => window.isVisible()))
    })
  }

  isReady = () => this.#isReady
  isActive = () => this.#active
  isHidden = () => this.#hidden.length > 0
  getName = () => this.name
  setName = (_name: string) => {}
  getLocale = systemLanguage
  getSystemLocale = () => this.getLocale()
  getPreferredSystemLanguages = () => [this.getLocale()]
  getVersion = () => (JSON.parse(readFileSync(join(this.getAppPath(), 'package.json'), 'utf8')) as { version: string }).version
  getAppPath = () => process.cwd()
  getLoginItemSettings = (_options?: unknown) => {
    const openAtLogin = existsSync(this.#loginItem())
    const status = openAtLogin ? ('enabled' as const) : ('not-registered' as const)
    return { openAtLogin, wasOpenedAtLogin: false, executableWillLaunchAtLogin: openAtLogin, launchItems: [], status }
  }
  setLoginItemSettings = ({ openAtLogin }: { openAtLogin: boolean }) => {
    if (openAtLogin) writeFileSync(this.#loginItem(), '')
    else rmSync(this.#loginItem(), { force: true })
  }
  setAppUserModelId = (_id: string) => {}
  setActivationPolicy = (_policy: string) => {}
  setAccessibilitySupportEnabled = (_enabled: boolean) => {}
  isAccessibilitySupportEnabled = () => false
  disableHardwareAcceleration = () => {}
  getGPUFeatureStatus = () => ({ gpu_compositing: 'enabled' })
  readonly #switches = new Set<string>()
  readonly commandLine = {
    appendSwitch: (name: string, _value?: string) => void this.#switches.add(name),
    removeSwitch: (name: string) => void this.#switches.delete(name),
    hasSwitch: (name: string) => this.#switches.has(name),
  }

  whenReady(): Promise<void> {
    return (this.#ready ??= this.#start())
  }

  getPath(name: string): string {
    const own = this.#paths.get(name)
    if (own) return own
    const config = process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
    switch (name) {
      case 'home':
        return homedir()
      case 'appData':
        return config
      case 'userData':
      case 'sessionData':
        return join(config, this.name)
      case 'temp':
        return tmpdir()
      case 'exe':
        return process.execPath
      case 'logs':
      case 'crashDumps':
        return join(this.getPath('userData'), name)
    }
    if (!['desktop', 'documents', 'downloads', 'music', 'pictures', 'videos'].includes(name)) {
      throw new Error(`Failed to get '${name}' path`)
    }
    const isMoved = name === 'downloads' && process.env.XDG_DOWNLOAD_DIR
    const folder = isMoved || join(homedir(), name.charAt(0).toUpperCase() + name.slice(1))
    // macOS and Windows always have it.
    mkdirSync(folder, { recursive: true })
    return folder
  }

  setPath(name: string, path: string): void {
    try {
      mkdirSync(path, { recursive: true })
    } catch {
      giveUp(`Tovrane cannot write to its folder, ${path}. XDG_CONFIG_HOME=/another/folder moves it.`)
    }
    this.#paths.set(name, path)
  }

  requestSingleInstanceLock(): boolean {
    const folder = this.getPath('userData')
    this.#lock ??= new InstanceLock(folder)
    const isFirst = this.#lock.take((argv, cwd) => this.emit('second-instance', {}, argv, cwd, {}))
    if (!isFirst) this.#tellOpen(true)
    return isFirst
  }

  releaseSingleInstanceLock(): void {
    this.#lock?.release()
  }

  /** "before-quit", then every window closes, then "will-quit" and "quit"; a listener of the first three may refuse. */
  quit(): void {
    setImmediate(() => {
      if (this.#quitting || this.#refused('before-quit')) return
      this.#quitting = true
      for (const window of BrowserWindow.getAllWindows()) {
        window.close()
        if (window.isDestroyed()) continue
        this.#quitting = false
        return
      }
      this.#quitting = !this.#refused('will-quit')
      if (this.#quitting) void this.#end(0)
    })
  }

  /** Ends at once: no listener is asked and no window closes by itself. */
  exit(code = 0): void {
    void this.#end(code)
  }

  relaunch(options: { args?: string[] } = {}): void {
    recorded.push({ kind: 'relaunch' })
    this.#relaunch = options.args ?? process.argv.slice(1)
  }

  focus({ steal = false }: { steal?: boolean } = {}): void {
    const window = BrowserWindow.getAllWindows().find((window) => window.isVisible() && window.isFocusable())
    if (steal) window?.takeKeyboard()
    else window?.focus()
  }

  /** macOS: the app's windows go away and the person's own one gets the keyboard. */
  hide(): void {
    this.#hidden = BrowserWindow.getAllWindows().filter((window) => window.isVisible())
    for (const window of this.#hidden) window.hide()
    frontSample()
    setImmediate(() => systemPreferences.notify('NSApplicationDidHideNotification'))
  }

  show(): void {
    for (const window of this.#hidden) if (!window.isDestroyed()) window.showInactive()
    this.#hidden = []
  }

  /** As when the computer shuts down: the app may put its things in order, but cannot stay. */
  #endSoon(): void {
    this.quit()
    setTimeout(() => this.exit(1), END_MS).unref()
  }

  async #start(): Promise<void> {
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.once(signal, () => this.#endSoon())
    await desktop.start(desktopSize(), pageSites, this.getPath('userData'))
    startAccess(this.getPath('userData'))
    openSamples()
    // With its first page the app has said what it has to say of its start.
    this.once('web-contents-created', (_event, page: WebContents) => page.once('did-finish-load', () => this.#tellOpen(false)))
    this.#isReady = true
    this.emit('ready', {}, {})
    this.emit('gpu-info-update')
  }

  #tellOpen(already: boolean): void {
    const address = desktopAddress(lastPort(this.getPath('userData')))
    void tellStarter({ kind: 'open', address, inWindow: hasDisplay(), already })
  }

  #setActive(active: boolean): void {
    if (active === this.#active) return
    this.#active = active
    this.emit(active ? 'did-become-active' : 'did-resign-active', {})
  }

  /** The system's list, of which the app's own entry outlasts the app. */
  #loginItem(): string {
    return join(this.getPath('userData'), 'system-login-item')
  }

  #refused(event: string): boolean {
    let refused = false
    this.emit(event, { preventDefault: () => (refused = true) })
    return refused
  }

  async #end(code: number): Promise<void> {
    this.emit('quit', {}, code)
    await desktop.close()
    this.#lock?.release()
    if (this.#relaunch) await tellStarter({ kind: 'again', args: this.#relaunch })
    process.exit(code)
  }
}

export const app = new App()
