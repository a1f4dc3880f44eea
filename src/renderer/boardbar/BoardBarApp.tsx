import { board, core } from '@tovrane/i18n'
import { useEffect, useState, type PointerEvent } from 'react'
import { BOARD_BAR_BUTTONS, boardBarMessages, boardBarRect, boardBarReports, type BoardBarState } from '../../shared/board-bar'
import { onCoreMessage, sendToCore } from '../shared/bridge'
import { usePageLanguage } from '../shared/language'
import { useSettings } from '../shared/settings'
import { useAppWindowTheme, usePageMotion } from '../shared/theme'
import { BarIcon } from './BarIcon'

/** What a person takes hold of on a board: its whole paper, and the buttons in the paper's corner. */
export function BoardBarApp() {
  const { settings } = useSettings()
  useAppWindowTheme(settings)
  usePageMotion(settings)
  usePageLanguage(settings?.voice.uiLang)
  const state = useBarState()
  if (!settings || !state?.paper) return null

  const { x, y, width, height } = state.paper
  const bar = boardBarRect({ x: 0, y: 0, width, height }, BOARD_BAR_BUTTONS.length)
  // The beginning of a paper that is too long for the screen may lie above it.
  const top = Math.max(bar.y, bar.y - y)
  const texts = board[settings.voice.uiLang]
  return (
    <div className="paper" style={{ translate: `${x}px ${y}px`, width, height }} {...hold}>
      <div className="bar" role="toolbar" style={{ ...bar, left: bar.x, top }} onPointerDown={(event) => event.stopPropagation()}>
        {BOARD_BAR_BUTTONS.map((button) => {
          const outcome = state.outcomes[button]
          const isDone = outcome === 'done'
          const label = texts[isDone ? DONE[button] : (`bar.${button}` as const)]
          return (
            <button key={button} type="button" title={label} aria-label={label} aria-busy={outcome === 'busy'} onClick={() => sendToCore(boardBarReports.press, button)}>
              <BarIcon name={isDone ? 'done' : button} />
            </button>
          )
        })}
        {Object.values(state.outcomes).includes('failed') && (
          <p className="failed" role="status">
            {core[settings.voice.uiLang]['voice.failed']}
          </p>
        )}
      </div>
    </div>
  )
}

/** What a button says once it has done it. */
const DONE = { download: 'bar.saved', copy: 'bar.copied', close: 'bar.close' } as const

function useBarState(): BoardBarState | null {
  const [state, setState] = useState<BoardBarState | null>(null)
  useEffect(() => {
    const stop = onCoreMessage(boardBarMessages.state, setState)
    sendToCore(boardBarReports.ready, true)
    return stop
  }, [])
  return state
}

/** The core follows the pointer while the paper is held; the page only says from where and until when. */
const hold = {
  onPointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    event.currentTarget.setPointerCapture(event.pointerId)
    // In whole points, as the core knows the pointer.
    sendToCore(boardBarReports.hold, { x: Math.floor(event.clientX), y: Math.floor(event.clientY) })
  },
  onLostPointerCapture: () => sendToCore(boardBarReports.letGo, true),
}
