/** Loaded before the app's own code in a process that `utilityProcess` started: the desktop's side of that process. */
import { EventEmitter } from 'node:events'
import { fakeWin32, type FakeWindow } from '../../../src/main/capture/win32.fixture'
import { answerRequire } from '../answer-require'
import { appPlatform } from '../computer/host'
import { UiohookKey } from '../natives/hook-keys'
import { InputHook } from '../natives/hook-object'
import type { FromUtility, ToUtility } from './utility-process'

const tell = (message: FromUtility) => process.send?.(message)

const hook = new InputHook((hear) => {
  const listener = (message: ToUtility) => {
    if (message.kind === 'hook') hear(message.name, message.event)
  }
  process.on('message', listener)
  return () => process.off('message', listener)
})

const port = Object.assign(new EventEmitter(), { postMessage: (data: unknown) => tell({ kind: 'message', data }) })
/** What came before the app's own code listens waits for it, as in Electron. */
const early: unknown[] = []
const deliver = (data: unknown) => port.emit('message', { data, ports: [] }) || early.push(data)
port.on('newListener', () => queueMicrotask(() => early.splice(0).forEach(deliver)))
/** As it was when the app last asked for something. */
let desktop: { windows: readonly FakeWindow[]; front: number } = { windows: [], front: 0 }
process.on('message', (message: ToUtility) => {
  if (message.kind === 'message') {
    desktop = message
    deliver(message.data)
  }
  // A hook that runs is among the listeners after this one.
  if (message.kind === 'hook') queueMicrotask(() => tell({ kind: 'heard' }))
})

process.once('disconnect', () => process.exit(1))

answerRequire({ 'uiohook-napi': { uIOhook: hook, UiohookKey }, koffi: fakeWin32(() => desktop) })
Object.defineProperty(process, 'platform', { value: appPlatform })
Object.defineProperty(process, 'parentPort', { value: port })
