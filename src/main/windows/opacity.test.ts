import { app, BrowserWindow } from 'electron'
import { afterEach, expect, test, vi } from 'vitest'
import { drawInLayers, setOpacity } from './opacity'

afterEach(() => void vi.restoreAllMocks())

test('on Windows no window gets an opacity unless the graphics are known to be accelerated, and none stays out of sight', () => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  const status = vi.spyOn(app, 'getGPUFeatureStatus')
  const given: number[] = []
  const window = { getOpacity: () => given.at(-1) ?? 1, setOpacity: (opacity: number) => given.push(opacity) } as unknown as BrowserWindow
  vi.spyOn(BrowserWindow, 'getAllWindows').mockReturnValue([window])
  const learn = (gpu_compositing: string) => {
    status.mockReturnValue({ gpu_compositing } as Electron.GPUFeatureStatus)
    app.emit('gpu-info-update')
  }

  drawInLayers(window)
  learn('disabled_software')
  setOpacity(window, 0)
  expect(given).toEqual([])
  learn('enabled')
  learn('enabled')
  expect(given).toEqual([1])
  setOpacity(window, 0)
  learn('disabled_software')
  setOpacity(window, 1)
  setOpacity(window, 0)
  expect(given).toEqual([1, 0, 1])
})
