import { LineHelper } from '../scripts/line-helper'
import type { AgentClock, StartHelper } from '../system'
import { TYPING_SCRIPT } from './typing-script'

const ANSWER_MS = 5_000

/** Its message is a code, never what was typed. */
export class TypingHelperError extends Error {
  override name = 'TypingHelperError'
}

/** What types on Windows. Every call but `ready` rejects with `TypingHelperError`. */
export interface TypingHelper {
  warm(): void
  ready(signal?: AbortSignal): Promise<boolean>
  type(text: string): Promise<void>
  /** A letter or digit key, by its virtual-key code. */
  key(code: number, down: boolean): Promise<void>
  stop(): void
}

interface TypingHelperDeps {
  start: StartHelper
  clock: AgentClock
  log(line: string): void
}

export function createTypingHelper(deps: TypingHelperDeps): TypingHelper {
  const helper = new LineHelper({ name: 'typing helper', script: TYPING_SCRIPT, answerMs: ANSWER_MS, ...deps })

  async function ask(line: string): Promise<void> {
    const answer = await helper.ask(line)
    if (!answer.ok) throw new TypingHelperError(answer.reason)
  }

  return {
    warm: () => helper.warm(),
    ready: (signal) => helper.ready(signal),
    async type(text) {
      if (text !== '') await ask(`T ${Buffer.from(text).toString('base64')}`)
    },
    async key(code, down) {
      if (!isLetterOrDigitKey(code)) throw new TypingHelperError('not a letter or digit key')
      await ask(`K ${code} ${down ? 'd' : 'u'}`)
    },
    stop: () => helper.stop(),
  }
}

function isLetterOrDigitKey(code: number): boolean {
  return Number.isInteger(code) && ((code >= 48 && code <= 57) || (code >= 65 && code <= 90))
}
