import { screen } from 'electron'
import type { AgentSystem } from '@tovrane/protocol'
import type { Rect } from '../../shared/geometry'
import { readFrontBundleId, readOpenWindows, readPidOfBundleId } from '../capture'
import { injectedInput, inputHookAllowed } from '../input'
import { createAppResolver, noApps } from './apps/app-resolver'
import type { AppResolver } from './apps/apps'
import { runOpen } from './apps/open'
import { createWindowArranger } from './apps/window-arranger'
import { agentClock } from './clock'
import { createHands, type HandsDeps } from './hands/create-hands'
import { createInputDriver } from './hands/driver'
import { driverSpace } from './hands/driver-space'
import type { Hands } from './hands/hands'
import { createTypingHelper } from './hands/typing-helper'
import { createMacReader } from './readers/mac-reader'
import type { ElementReader } from './readers/reads'
import { createWindowsReader } from './readers/windows-reader'
import { runOsascript } from './scripts/osascript'
import { startPowerShell } from './scripts/power-shell'

/** The agent's hands and eyes on the computer that it runs on. Nothing starts before it is used. */
export interface SystemTools {
  readonly system: AgentSystem
  readonly hands: Hands
  readonly reader: ElementReader
  readonly apps: AppResolver
  /** Without the menu bar and the Dock; null when the display is gone. */
  workArea(displayId: string): Rect | null
  /** Starts ahead whatever takes its time to start. */
  warm(): void
  stop(): void
}

function workArea(displayId: string): Rect | null {
  return screen.getAllDisplays().find(({ id }) => String(id) === displayId)?.workArea ?? null
}

export function createSystemTools(deps: Pick<HandsDeps, 'letThrough' | 'letEscapeThrough' | 'log'>): SystemTools {
  const system = process.platform === 'win32' ? 'win32' : 'darwin'
  const { log } = deps
  const space = driverSpace(system)
  const helper = { start: startPowerShell, clock: agentClock, log }
  const onMac = system === 'darwin'

  const reader = onMac ? createMacReader(runOsascript, process.pid, log) : createWindowsReader({ ...helper, space })
  const apps = onMac ? createAppResolver(runOsascript, agentClock) : noApps
  const typing = onMac ? null : createTypingHelper(helper)

  const hands = createHands({
    ...deps,
    system,
    clock: agentClock,
    driver: createInputDriver({ system, inputPermitted: inputHookAllowed, typing }),
    space,
    filter: injectedInput,
    inputPermitted: inputHookAllowed,
    reader,
    openWindows: readOpenWindows,
    opening: onMac ? { defaultBrowser: apps.defaultBrowser, frontBundleId: readFrontBundleId, open: runOpen, clock: agentClock } : null,
    windowing: onMac
      ? {
          pidOf: readPidOfBundleId,
          workArea,
          ownPid: process.pid,
          windows: createWindowArranger(runOsascript, process.pid),
        }
      : null,
  })

  return {
    system,
    hands,
    reader,
    apps,
    workArea,
    warm() {
      typing?.warm()
      reader.warm()
    },
    stop() {
      typing?.stop()
      reader.stop()
    },
  }
}
