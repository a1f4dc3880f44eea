import { expect, test, vi } from 'vitest'
import { systemWindows } from './system-windows'
import type { FakeWindow } from './win32.fixture'

const desktop = vi.hoisted(() => ({ windows: [] as FakeWindow[], front: 0 }))
vi.mock('koffi', async () => (await import('./win32.fixture')).fakeWin32(() => desktop))

const bounds = { x: -8, y: 10, width: 300, height: 200 }
const program = (processId: number, file: string, name = '') => ({ processId, name, path: `C:\\Programs\\${file}` })
const writer = program(20, 'writer.exe', 'Письмо')

test('on Windows the list holds what a person takes for a window, each as its program calls itself', async () => {
  const frame = program(40, 'ApplicationFrameHost.exe', 'Application Frame Host')
  const unseen = (id: number, more: Partial<FakeWindow>) => ({ id, title: '', bounds, owner: writer, ...more })
  desktop.windows = [
    { id: 1, title: 'Save?', bounds, owner: writer },
    unseen(2, { state: 'hidden' }),
    unseen(3, { state: 'minimised' }),
    unseen(4, { state: 'cloaked' }),
    unseen(5, { extendedStyle: 0x80 }),
    unseen(6, { extendedStyle: 0x08000020 }),
    unseen(7, { bounds: { ...bounds, width: 0 } }),
    unseen(8, { owner: { processId: 0, name: '', path: '' } }),
    { id: 9, title: '', bounds, owner: frame, inside: program(41, 'calc.exe', 'Calculator') },
    { id: 10, title: '', bounds, owner: program(50, 'python.exe'), kind: 'ConsoleWindowClass' },
  ]
  desktop.front = 1
  expect(await systemWindows.openWindows()).toMatchObject([
    { id: 1, title: 'Save?', bounds, owner: { ...writer, bundleId: '' } },
    { id: 9, owner: { processId: 40, name: 'Calculator', path: 'C:\\Programs\\calc.exe' } },
    { id: 10, owner: { name: 'python.exe', bundleId: 'ConsoleWindowClass' } },
  ])
  expect(await systemWindows.activeWindow()).toMatchObject({ id: 1, title: 'Save?' })
  desktop.front = 0
  expect(await systemWindows.activeWindow()).toBeNull()
})
