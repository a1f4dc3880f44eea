import type { TurnId } from '@tovrane/protocol'
import type { SettleWatch } from './settle-watch'
import type { Interruption } from './step-acts'
import type { Showing } from './step-view'

/**
 * Why a step goes for checking: the person did as they were told, or something else that may have been it, or has seen
 * what was only to be looked at.
 */
export type Cause = 'act' | 'guess' | 'look'

export type Stage =
  | { readonly kind: 'waiting' }
  /** The person did it: until they go quiet, and what they opened has come to rest. */
  | { readonly kind: 'acted'; readonly cause: 'act' | 'guess'; readonly at: number; readonly settle: SettleWatch }
  /** Nobody waits for its check, which takes the screen as it is. */
  | { readonly kind: 'seen'; readonly cause: 'guess' | 'look'; readonly at: number }
  /** The server judges it; done, it has the next step or the end on its way. */
  | { readonly kind: 'checking' | 'done'; readonly cause: Cause; readonly turnId: TurnId }
  | { readonly kind: 'over' }

export type ReadyStage = Extract<Stage, { kind: 'acted' | 'seen' }>

/** The person holds the talk chord, or has asked. */
export function isTalk(interruption: Interruption): boolean {
  return interruption === 'talking' || interruption === 'asking'
}

/** What becomes of the step's mark. */
export function showingIn(stage: Stage, interruption: Interruption): Showing {
  if (interruption === 'asking') return 'away'
  // What was only to be looked at stays there until the next step.
  if (stage.kind === 'waiting' || stage.kind === 'seen' || ('cause' in stage && stage.cause === 'look')) {
    return interruption === 'talking' ? 'stay' : 'up'
  }
  return stage.kind === 'checking' && stage.cause === 'guess' ? 'stay' : 'away'
}
