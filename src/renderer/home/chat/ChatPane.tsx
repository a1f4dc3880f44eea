import './chat-pane.css'
import { chat } from '@tovrane/i18n'
import { useLayoutEffect, useRef, useState } from 'react'
import type { AgentTaskEntry } from '../../../shared/agent-tasks'
import type { ConversationView } from '../../../shared/history'
import { Drop, Icon } from '../../shared/drawings'
import { riseDelay } from '../rise-delay'
import { useSeenPart } from '../use-seen-part'
import { ConversationHeader, type ConversationHeaderProps } from './ConversationHeader'
import { entryKeys, hasNothingToShow, unanswered } from './entries'
import { EARLIER_ICON } from './icons'
import { NoAnswer } from './NoAnswer'
import type { Notice } from './notice'
import { NoticeSign } from './NoticeSign'
import { latestAnswerIndex, taskAnchors } from './tasks'
import { ThinkingDots } from './ThinkingDots'
import { TovraneLine } from './TovraneLine'

interface ChatPaneProps extends Omit<ConversationHeaderProps, 'view'> {
  /** Null until it was read. */
  view: ConversationView | null
  /** Why there is nothing to read. */
  absence: Notice | null
  /** Its walkthrough is on the screen now. */
  live: boolean
  thinking: boolean
  now: number
  tasks: readonly AgentTaskEntry[]
  /** Another one with every question sent, whose place is the end. */
  followKey: number
  onEarlier(id: string): void
  /** The person wants to ask a question again. */
  onAgain(question: string): void
}

/** One conversation, read from its end. */
export function ChatPane({ view, onDelete, ...lane }: ChatPaneProps) {
  const { lang, absence } = lane
  return (
    <section className="chat-pane" aria-label={view?.title}>
      {view ? <ConversationHeader key={view.id} lang={lang} view={view} onDelete={onDelete} /> : <div className="chat-header" />}
      {absence ? (
        <p className="chat-absence tv-fade" role="status">
          <NoticeSign icon={absence.icon} />
          {absence.text}
        </p>
      ) : (
        <Lane key={`lane ${view?.id}`} view={view} {...lane} />
      )}
    </section>
  )
}

const NO_TASKS: AgentTaskEntry[] = []
/** About as many entries as one sees at once. */
const IN_SIGHT = 4
/** So many fill the lane even when they are short. The rest is drawn after them, so that nobody waits for it. */
const FILLS_LANE = 12
/** So near to the end one still reads the newest. */
const SLACK_PX = 24

function Lane({ lang, view, live, thinking, now, tasks, followKey, onEarlier, onAgain }: Omit<ChatPaneProps, 'onDelete' | 'absence'>) {
  const words = chat[lang]
  const lane = useRef<HTMLDivElement>(null)
  const toEnd = () => void lane.current?.scrollTo({ top: 0 })
  useLayoutEffect(toEnd, [followKey])

  const entries = view?.entries ?? []
  const keys = entryKeys(entries)
  const { drawn, edge } = useSeenPart(entries.length, lane, FILLS_LANE)
  const latest = latestAnswerIndex(entries)
  const anchors = taskAnchors(entries, tasks)
  // The answer's first words take the place of the dots. Those come back when it goes on to something else.
  const last = entries.at(-1)
  const begun = last?.kind === 'tovrane' && !hasNothingToShow(last) ? keys.at(-1) : null
  const [begunBefore, setBegunBefore] = useState(begun)
  if (!thinking && begun !== begunBefore) setBegunBefore(begun)
  // What one sees first rises one after another, as do a new question and its answer; all else is there at once.
  const [firstSeen] = useState(() => keys.filter((_, index) => entries[index] && !hasNothingToShow(entries[index])).slice(-IN_SIGHT))

  function showEarlier(id: string) {
    // The button may go, and whoever reads on by keys does it in the lane.
    lane.current?.focus({ preventScroll: true })
    onEarlier(id)
  }

  return (
    <div
      className="chat-lane"
      ref={lane}
      role="log"
      aria-label={words['aria.log']}
      tabIndex={0}
      // At once: an answer that grows would stop the browser on its way there.
      onKeyDown={({ key }) => key === 'End' && toEnd()}
      // Without an anchor the lane keeps its distance from the end, and so shows what comes there.
      onScroll={({ currentTarget: { scrollTop, style } }) => void (style.overflowAnchor = scrollTop >= -SLACK_PX ? 'none' : '')}
    >
      <div className="chat-entries">
        {edge}
        {view?.earlier && !edge && (
          <button className="chat-earlier" type="button" onClick={() => showEarlier(view.id)}>
            <Icon size={13} strokeWidth={2.4}>
              {EARLIER_ICON}
            </Icon>
            {words.earlier}
          </button>
        )}
        {entries.slice(-drawn).map((entry, place) => {
          const index = entries.length - drawn + place
          const key = keys[index]
          const own = anchors.get(index) ?? NO_TASKS
          const lost = view && own.length === 0 ? unanswered(view, index, now) : null
          if (hasNothingToShow(entry) && own.length === 0 && lost === null) return null
          const order = firstSeen.indexOf(key ?? '')
          const rises = order >= 0 || index >= entries.length - 2
          return (
            <div key={key} data-entry className={rises ? 'tv-rise' : undefined} lang={view?.lang} style={order < 0 ? undefined : riseDelay(order, 90, 120)}>
              {entry.kind === 'user' ? (
                <p className="chat-question">{entry.text}</p>
              ) : lost !== null ? (
                <NoAnswer lang={lang} ended={entry.ended} onAgain={() => onAgain(lost)} />
              ) : (
                <TovraneLine entry={entry} lang={lang} isLatest={index === latest} live={live && index === latest} tasks={own} />
              )}
            </div>
          )
        })}
        {thinking && (begun === null || begun === begunBefore) && (
          <div className="chat-thinking tv-fade" role="status" aria-label={words['aria.thinking']}>
            <Drop size={24} blink />
            <ThinkingDots />
          </div>
        )}
      </div>
    </div>
  )
}
