export { DISPATCHED_ACTIONS, type HotkeyAction, type HotkeySource, type MicButtonPlace } from './actions'
export {
  emitHotkeyAction,
  onHotkeyAction,
  onUserInput,
  setAgentEscape,
  setBoardEscape,
  setHotkeySignInGate,
  setInnerEscape,
  setPanelEscape,
  talkChordHeld,
  type HotkeySignInGate,
} from './buses'
export {
  ensureInputHook,
  inputHookAllowed,
  inputHookRunning,
  onInputHookChanged,
  startConfiguredHotkeys,
  type HotkeysHandle,
} from './configured-hotkeys'
export type { AgentEscape, BoardEscape } from './escape-route'
export { injectedInput, personHolds } from './hotkeys'
export type { InjectedInputFilter } from './injected-input'
export type { UserInputKind, UserInputListener } from './user-input'
