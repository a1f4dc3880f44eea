import childProcess, { type ChildProcess } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { syncBuiltinESMExports } from 'node:module'
import { createInterface } from 'node:readline'
import { PassThrough } from 'node:stream'
import type { MacElement } from '../../../src/main/agent/scripts/fake-mac.fixture'
import { screen } from '../computer/screen'
import { Key, keyboard } from './automation'
import { macApps } from './mac-apps'

type Answer = (request: string) => Promise<object | void>

/** UI Automation's words for what macOS calls by these. */
const CONTROLS = ['AXButton', 'AXMenuItem', 'AXLink', 'AXCheckBox', 'AXRadioButton']
const PLAIN = ['AXTextField', 'AXTextArea', 'AXPopUpButton', 'AXTable']

/** The app's helpers on Windows, by a word of their script: they keep to its lines, and play them on the desktop. */
const HELPERS: Record<string, Answer> = { SendInput: type, AutomationElement: read }

async function type(request: string): Promise<object | void> {
  const [kind, what = '', edge] = request.split(' ')
  if (kind === 'T') return void (await keyboard.type(Buffer.from(what, 'base64').toString()))
  const letter = String.fromCharCode(Number(what))
  const key = Key[(/\d/.test(letter) ? `Num${letter}` : letter) as keyof typeof Key]
  await (edge === 'd' ? keyboard.pressKey(key) : keyboard.releaseKey(key))
}

async function read(request: string): Promise<object> {
  const system = await macApps()
  const [kind, x, y] = request.split(' ')
  if (kind === 'L') return labelOf(system.hit?.(screen.screenToDipPoint({ x: Number(x), y: Number(y) })) ?? null)
  const focused = system.apps[0]?.element.attributes.AXFocusedUIElement as MacElement | undefined
  const isControl = focused && CONTROLS.includes(focused.role)
  const secret = focused?.attributes.AXSubrole === 'AXSecureTextField'
  return { secret, readable: focused?.role !== 'AXWindow', label: isControl ? focused.attributes.AXTitle : '' }
}

function labelOf(found: MacElement | null): object {
  let seen = ''
  for (let element = found; element && element.role !== 'AXWindow'; element = element.parent) {
    const name = String(element.attributes.AXTitle || (element.role === 'AXStaticText' && element.attributes.AXValue) || '')
    if (PLAIN.includes(element.role)) return { label: seen, readable: true }
    if (CONTROLS.includes(element.role)) return { label: name || seen, readable: (name || seen) !== '' }
    seen ||= name
  }
  return { label: seen, readable: seen !== '' }
}

/** Lets `spawn` start Windows PowerShell. */
export function answerPowerShell(): void {
  const run = childProcess.spawn as (file: string, ...rest: unknown[]) => ChildProcess
  const answering = (file: string, ...rest: unknown[]): ChildProcess => {
    const script = String(Array.isArray(rest[0]) ? rest[0].at(-1) : '')
    const helper = file.endsWith('powershell.exe') ? Object.entries(HELPERS).find(([word]) => script.includes(word)) : undefined
    return helper ? start(helper[1]) : run(file, ...rest)
  }
  childProcess.spawn = answering as typeof childProcess.spawn
  syncBuiltinESMExports()
}

function start(answer: Answer): ChildProcess {
  const [stdin, stdout] = [new PassThrough(), new PassThrough()]
  const end = () => setImmediate(() => helper.emit('close', 0))
  const helper = Object.assign(new EventEmitter(), {
    stdin,
    stdout,
    kill() {
      stdin.end()
      return true
    },
  })
  stdout.write('ready\n')
  let last: Promise<unknown> = Promise.resolve()
  createInterface({ input: stdin })
    .on('line', (line) => {
      last = last
        .then(() => answer(line))
        .then((found) => stdout.write(found ? `ok ${JSON.stringify(found)}\n` : 'ok\n'))
        .catch(() => stdout.write('fail error\n'))
    })
    .once('close', end)
  return helper as unknown as ChildProcess
}
