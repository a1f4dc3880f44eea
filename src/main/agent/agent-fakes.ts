import type { Capture } from '../capture'
import type { ProtocolClient } from '../net'
import { registerTestHook } from '../run'
import { createGuard } from './gate/guard'
import type { AgentController } from './task/agent-controller'
import type { AgentPorts } from './task/ports'

const SIZE = { width: 1280, height: 800 }
const EMPTY_JPEG = Uint8Array.of(0xff, 0xd8, 0xff, 0xd9)

interface FakesDeps {
  /** Changed in place, so that a task that runs acts on the fakes as well. */
  readonly ports: AgentPorts
  readonly client: Pick<ProtocolClient, 'on'> | null
  readonly controller: Pick<AgentController, 'phase'>
}

/**
 * For a test run: from the first call of the hook "agentFakes" on, the agent acts on a computer without windows, where
 * everything goes well and is written down. Its gate stays the real one.
 */
export function registerAgentFakes({ ports, client, controller }: FakesDeps): void {
  const actions: { kind: string; baseId: string; displayId: string }[] = []
  const captures: string[] = []
  let front = 'Finder'
  let installed = false

  const frontApp = async () => ({ name: front, id: '', window: '1' })
  const openWindows = async () => ({ windows: [], front: null })
  const pointer = async () => ({ x: 0, y: 0 })
  const nothing = { label: '', readable: true, frame: null, secureInput: false }
  const element = { ...nothing, fileName: '', own: false, app: null, content: false, deep: false, pid: null, pressable: false }
  const focus = { ...nothing, secret: false, defaultLabel: '' }
  const reader = { labelAt: async () => element, focus: async () => focus }

  const fakes: Partial<AgentPorts> = {
    newGuard: () =>
      createGuard(ports.system, {
        frontApp,
        openWindows,
        pointer,
        reader,
        resolveApp: async () => null,
        ownWindowAt: () => false,
        typesHere: () => false,
        personBusy: () => false,
        touched: () => [],
        windowsBefore: () => null,
      }),
    hands: {
      assertInputPermitted() {},
      ready: async () => true,
      pointer,
      async run(pass) {
        const { action, base, display } = pass.judged
        actions.push({ kind: action.kind, baseId: base.id, displayId: display.id })
        pass.ended('ok')
        return { outcome: 'ok', path: 'none' }
      },
    },
    selection: async () => null,
    frontApp,
    openWindows,
    async capture(display) {
      captures.push(display.id)
      return { display, capturedAt: Date.now() } as Capture
    },
    encode: async ({ display }, id) => ({ header: { id, displayId: display.id, ...SIZE, kind: 'full' }, jpeg: EMPTY_JPEG }),
    hearsPerson: async () => true,
  }

  // Before the controller hears of it: the question is then about the app that it names.
  client?.on('message', (message) => {
    if (message.type === 'agent.permission.request' && message.appName) front = message.appName
  })
  registerTestHook('agentFakes', () => {
    if (!installed) Object.assign(ports, fakes)
    installed = true
    return { actions: [...actions], captures: [...captures], phase: controller.phase }
  })
}
