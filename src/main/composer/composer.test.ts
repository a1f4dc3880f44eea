import { expect, test, vi } from 'vitest'
import { answerPage, sendToPage } from '../messages'
import { PanelRegistry } from '../panels'
import { Questions, type TypedAskPorts } from '../questions'

const did: string[] = []
const note = (what: string) => (detail?: unknown) => void did.push(detail === undefined ? what : `${what} ${detail}`)

vi.mock('../messages', () => ({ answerPage: vi.fn(), onPageMessage: vi.fn(), sendToPage: vi.fn() }))
vi.mock('./composer-window', () => ({
  createComposerWindow: () => ({ page: { reload() {} }, open: note('open'), present: note('present, fresh'), hide: note('hide'), stop() {} }),
}))

test('the composer makes way for the screenshot of its question, and has back what never went', async () => {
  Object.assign(process, { getSystemVersion: () => '27.0' })
  const { startComposer } = await import('./composer')
  const { emitHotkeyAction } = await import('../input')
  vi.mocked(sendToPage).mockImplementation((_page, { name }, payload) => note(name)(payload))
  const questions = new Questions()
  let turnId: number | null = null
  const asking: TypedAskPorts = {
    netStatus: () => 'online',
    retryNow() {},
    screenMissing: () => false,
    showScreenAccess() {},
    beginAnswerTurn: () => turnId,
    askText(id, text, lang, from) {
      questions.tell({ turnId: id, from, text, lang, appName: '', stage: 'leaving' })
      did.push('screenshot')
    },
    voiceLang: () => 'en',
    uiLang: () => 'en',
  }
  const composer = startComposer({
    panels: new PanelRegistry(),
    hotkeysStarted: Promise.resolve(),
    inputHookRunning: () => true,
    asking,
    voice: { onHold: () => () => {}, questions },
    guide: { composerOpened: note('guide waits'), composerClosed: note('guide goes on after') },
    notch: () => null,
    onPointerSample: () => () => {},
  })
  const ask = vi.mocked(answerPage).mock.calls[0]?.[1] as (request: {}) => unknown
  emitHotkeyAction('composer.open')
  expect(ask({ text: 'Why?' })).toBe('busy')
  expect(did.splice(0)).toEqual(['guide waits', 'open', 'present, fresh true'])

  turnId = 7
  expect(ask({ text: 'Why?' })).toBe('sent')
  questions.end(7)
  expect(did.splice(0)).toEqual(['hide', 'guide goes on after 7', 'screenshot', 'tovrane:composer.returned Why?'])

  turnId = 8
  ask({ text: 'And this?' })
  composer.clear()
  questions.end(8)
  expect(did).toEqual(['hide', 'guide goes on after 8', 'screenshot'])
})
