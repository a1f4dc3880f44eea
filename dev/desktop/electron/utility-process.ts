import { fork, type ChildProcess } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { activeWindowSync, openWindowsSync } from '../natives/front-window'
import { hookFeed } from '../natives/hook-feed'

/** What goes over the line to the process: the app's own messages, each with the windows of that moment, and what an input hook there would hear. */
export type ToUtility =
  | { kind: 'message'; data: unknown; windows: ReturnType<typeof openWindowsSync>; front: number }
  | { kind: 'hook'; name: string; event: object }

/** And back: the app's own messages, and that a hook has heard. */
export type FromUtility = { kind: 'message'; data: unknown } | { kind: 'heard' }

const running = new Map<UtilityProcess, string>()

/** A process without windows. It runs the app's own bundle, on its side of the desktop (utility-side.ts). */
export class UtilityProcess extends EventEmitter {
  static fork(path: string, args: string[] = [], { serviceName = 'Node Utility Process' }: Electron.ForkOptions = {}) {
    return new UtilityProcess(path, args, serviceName)
  }

  readonly #child: ChildProcess
  #unheard: (() => void)[] = []

  private constructor(path: string, args: string[], serviceName: string) {
    super()
    const side = new URL('./utility-side.js', import.meta.url).href
    this.#child = fork(path, args, { execArgv: ['--import', side], serialization: 'advanced' })
    running.set(this, serviceName)
    const endHook = hookFeed.follow((name, event) => {
      this.#tell({ kind: 'hook', name, event })
      return new Promise((heard) => this.#unheard.push(heard))
    })
    this.#child.on('spawn', () => this.emit('spawn'))
    this.#child.on('message', (message: FromUtility) => {
      if (message.kind === 'message') this.emit('message', message.data)
      else this.#unheard.shift()?.()
    })
    this.#child.on('exit', (code) => {
      endHook()
      for (const heard of this.#unheard) heard()
      running.delete(this)
      this.emit('exit', code ?? 1)
    })
  }

  get pid(): number | undefined {
    return this.#child.pid
  }

  postMessage(data: unknown): void {
    this.#tell({ kind: 'message', data, windows: openWindowsSync(), front: activeWindowSync()?.id ?? 0 })
  }

  kill(): boolean {
    return this.#child.kill()
  }

  #tell(message: ToUtility): void {
    // One that is just dying takes nothing more, and its end is told as "exit".
    if (this.#child.connected) this.#child.send(message, () => {})
  }
}

/** Ends the process of that name as a crash does. */
export function crashUtility(name: string): void {
  const found = [...running].find(([, serviceName]) => serviceName === name)
  if (!found) throw new Error(`no process is called "${name}"`)
  process.kill(found[0].pid ?? 0, 'SIGKILL')
}
