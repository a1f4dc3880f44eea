import { app, type WebContents } from 'electron'
import {
  APP_SIGN_IN_ROUTE,
  appGatedRoute,
  appRouteAfterSignIn,
  appRouteToOpen,
  formatAppRoute,
  homeFrame,
  isAppSignInRoute,
  parseAppRoute,
  type AppRoute,
} from '../../shared/app-route'
import { resumeStep } from '../../shared/first-steps'
import { centerOf, isInRect, type Rect } from '../../shared/geometry'
import {
  homeCardHeight,
  homeClose,
  homeClosed,
  homeQuit,
  homeReady,
  homeRoute,
  homeRouteShown,
  homeWrittenIn,
  thinkingState,
} from '../../shared/home-messages'
import type { CoreMessage } from '../../shared/messages'
import type { SignInWatch } from '../auth'
import { createEmitter, stopAll } from '../events'
import { onHotkeyAction } from '../input'
import { answerPage, onPageMessage, sendToPage } from '../messages'
import { closeFromWindow, hideOnClose, type PanelRegistry } from '../panels'
import { registerTestHook } from '../run'
import { getSettings } from '../settings'
import {
  concealWindow,
  focusWindow,
  giveFocusBack,
  hurryPage,
  onPageLost,
  onWindowsShown,
  recordingMode,
  revealWindow,
} from '../windows'
import { createHomeFrame, type HomeWindowFrame } from './home-frame'
import { createHomeWindow, isHomeWindow } from './home-window'
import { homeKeyAction, routeForMicRefused } from './rules'
import { followThinking, type ThinkingPorts } from './thinking'

interface HomeDeps {
  panels: PanelRegistry
  /** Settles when the first start of the global input hook has, either way. */
  hotkeysStarted: Promise<unknown>
  inputHookRunning(): boolean
  signIn: SignInWatch
  /** The person can let the microphone in, and has not been told yet. */
  onMicRefused(listener: () => void): () => void
  thinking: ThinkingPorts
}

export interface HomeHandle {
  /** Shows Home on a route text, or where it was without one. It takes the keyboard only when asked to. */
  open(route?: string, options?: { focus?: boolean }): void
  close(): void
  /** What the Home key does. */
  toggle(): void
  /** Makes way for what the assistant does on the screen; `what` that is goes into the log. */
  stepAside(what?: string): void
  /** Shown, or minimised to the Dock. */
  isOpen(): boolean
  /** The person types there. */
  isWrittenIn(): boolean
  /** Whether it lies over this place, as far as anybody can tell. */
  hides(place: Rect): boolean
  /** Whether a page is Home's own. */
  isHome(page: WebContents): boolean
  /** What Home shows while it is open. */
  shown(): AppRoute | null
  /** Hears each change of it. */
  onShown(listener: (shown: AppRoute | null) => void): () => void
  /** Hears each time that somebody asks for Home, also when it is open already. */
  onOpened(listener: () => void): () => void
  /** Hears when the page listens, and when it died or loads anew. */
  onPage(listener: (state: 'ready' | 'gone') => void): () => void
  /** Reaches Home's page also while Home is hidden. */
  sendToPage<T extends {}>(message: CoreMessage<T>, payload: T): void
  /** Where the card of a first step is and where it belongs, while it shows. */
  cardPlacement: HomeWindowFrame['cardPlacement']
  /** Home has opened something outside the app, which must not lie behind it. */
  letOthersAbove(): void
  stop(): void
}

/** The one window that a person opens and closes. It is hidden rather than closed, so that its page keeps its state. */
export function startHome(deps: HomeDeps): HomeHandle {
  const { panels, hotkeysStarted, inputHookRunning, signIn } = deps
  const window = createHomeWindow()
  const page = window.webContents
  const onMac = process.platform === 'darwin'
  let route: AppRoute = { view: 'home' }
  let open = false
  let pageReady = false
  let writtenIn = false
  /** Counts the closings: whatever shows Home later must not undo one. */
  let visits = 0
  let told: string | null = null
  const shownChanged = createEmitter<[shown: AppRoute | null]>({
    onThrow: (name) => console.error(`[home] a shown listener threw: ${name}`),
  })
  const opened = createEmitter<[]>({
    onThrow: (name) => console.error(`[home] a listener of the openings threw: ${name}`),
  })
  const pageChanged = createEmitter<['ready' | 'gone']>({
    onThrow: (name) => console.error(`[home] a page listener threw: ${name}`),
  })
  const frame = createHomeFrame({ window, isOpen: () => open, route: () => route, pageReady: () => pageReady })
  const shown = () => (open ? route : null)
  const inSight = () => open && !window.isDestroyed() && !window.isMinimized()

  function tell<T extends {}>(message: CoreMessage<T>, payload: T) {
    if (!window.isDestroyed()) sendToPage(page, message, payload)
  }

  function tellShown() {
    const now = open ? formatAppRoute(route) : null
    if (now === told) return
    told = now
    shownChanged.emit(shown())
  }

  /** The page is told first, so that it paints the new route while the window changes its frame. */
  function moveTo(next: AppRoute) {
    route = next
    tell(homeRoute, formatAppRoute(next))
    if (open) frame.fit(false)
    tellShown()
  }

  function show(text?: string, { focus = false } = {}) {
    if (window.isDestroyed()) return
    const asked = appRouteToOpen(route, text)
    if (asked.refused) console.warn('[home] open: not a route; opening where it was')
    const next = appGatedRoute(asked.route, signIn.signedIn())
    const moves = formatAppRoute(next) !== formatAppRoute(route)
    route = next
    if (asked.navigate || moves) tell(homeRoute, formatAppRoute(next))

    const opening = !open
    // Else macOS would bring Home forward with the keyboard, because the app that it belongs to has it.
    const handsBack = onMac && !focus && (opening || window.isMinimized()) && app.isActive()
    frame.fit(opening)
    open = true
    if (opening) frame.followMouse()
    hurryPage(page)
    if (!handsBack) surface()
    if (focus) focusWindow(window)
    panels.opened('home')
    tellShown()
    opened.emit()
    if (!handsBack) return
    const visit = visits
    void giveFocusBack().then(() => {
      if (visit === visits && open && !window.isDestroyed()) surface()
    })
  }

  /** One that shows already stays where it is among the other windows. */
  function surface() {
    if (!window.isVisible() || window.isMinimized()) revealWindow(window)
  }

  function close({ staysActive = false } = {}) {
    if (!open) return
    open = false
    writtenIn = false
    visits++
    if (!window.isDestroyed()) {
      frame.followMouse()
      tell(homeClosed, true)
      concealWindow(window, { staysActive })
    }
    tellShown()
  }

  function toggle() {
    if (window.isDestroyed()) return
    switch (homeKeyAction(process.platform, { inSight: inSight(), focused: window.isFocused() })) {
      case 'close':
        close()
        break
      case 'show':
        show()
        break
      case 'goTo':
        show(undefined, { focus: true })
    }
  }

  function stepAside(what = 'the agent') {
    if (!inSight()) return
    const hadKeyboard = window.isFocused()
    close()
    console.info(`[home] stepped aside for ${what}${hadKeyboard ? ', focus handed back' : ''}`)
  }

  /** On macOS a Home without the keyboard lies behind the person's app, unless it is a first step's card. */
  const inFront = () => inSight() && (!onMac || window.isFocused() || homeFrame(route) === 'card')

  function hides(place: Rect): boolean {
    // The card belongs to what is shown.
    if (!inFront() || homeFrame(route) === 'card') return false
    // The question may have been about Home itself.
    if (recordingMode.on()) return false
    return isInRect(centerOf(place), window.getBounds())
  }

  function pageGone() {
    if (!pageReady) return
    pageReady = false
    writtenIn = false
    frame.followMouse()
    pageChanged.emit('gone')
  }

  function pageLost(isBackAtOnce: boolean) {
    pageGone()
    if (isBackAtOnce) return
    // It would lie unseen on the screen and keep the keyboard.
    close()
    // What it showed may be what it fails to draw.
    if (homeFrame(route) === 'main') route = { view: 'home' }
  }

  const thinking = followThinking(deps.thinking, (now) => tell(thinkingState.changed, { thinking: now }))
  page.on('did-start-loading', pageGone)

  const stops = [
    onPageLost((lost, isBackAtOnce) => {
      if (lost === page) pageLost(isBackAtOnce)
    }),
    onPageMessage(homeReady, () => {
      route = appGatedRoute(route, signIn.signedIn())
      tell(homeRoute, formatAppRoute(route))
      pageReady = true
      frame.followMouse()
      if (open) frame.fit(false)
      tellShown()
      pageChanged.emit('ready')
    }),
    onPageMessage(homeRouteShown, (text) => {
      const reported = parseAppRoute(text)
      if (!reported) return
      const allowed = appGatedRoute(reported, signIn.signedIn())
      if (allowed !== reported) return moveTo(allowed)
      route = reported
      if (open) frame.fit(false)
      tellShown()
    }),
    onPageMessage(homeWrittenIn, (now) => (writtenIn = now)),
    answerPage(thinkingState, () => ({ thinking: thinking.now() })),
    onPageMessage(homeCardHeight, ({ height }) => frame.setCardHeight(height)),
    onPageMessage(
      homeClose,
      (reason) => void closeFromWindow(reason, { started: hotkeysStarted, hookRunning: inputHookRunning, close }),
    ),
    onPageMessage(homeQuit, () => {
      console.info('[home] quit asked by the user')
      app.quit()
    }),
    signIn.onChange((signedIn) => {
      const { done, step } = getSettings().onboarding
      if (!signedIn) {
        if (!isAppSignInRoute(route)) moveTo(APP_SIGN_IN_ROUTE)
        return
      }
      const next = appRouteAfterSignIn(route, { done, step: resumeStep(step, process.platform) })
      if (next) moveTo(next)
    }),
    onHotkeyAction((action) => {
      if (action === 'home.toggle') toggle()
    }),
    panels.register({ name: 'home', isOpen: inSight, takesEscape: inFront, close }),
    deps.onMicRefused(() => {
      const next = routeForMicRefused(route)
      if (next) show(next)
    }),
    onWindowsShown((_shown, focused) => {
      if (open && focused === window) focusWindow(window)
    }),
    // On a Mac ⌘Q often follows ⌘W, and must not meet another app.
    hideOnClose(window, () => close({ staysActive: true })),
    thinking.stop,
    frame.stop,
    shownChanged.clear,
    opened.clear,
    pageChanged.clear,
  ]

  registerTestHook('openHome', (text?: unknown) => {
    if (text !== undefined && text !== null && !parseAppRoute(text)) throw new Error('openHome: not a route')
    show(typeof text === 'string' ? text : undefined)
  })
  registerTestHook('homeState', () => {
    const gone = window.isDestroyed()
    return {
      visible: !gone && window.isVisible(),
      route: formatAppRoute(route),
      frame: open ? homeFrame(route) : null,
      bounds: gone ? null : window.getBounds(),
    }
  })

  return {
    open: show,
    close,
    toggle,
    stepAside,
    isOpen: () => open,
    isWrittenIn: () => writtenIn && !window.isDestroyed() && window.isFocused(),
    hides,
    isHome: isHomeWindow,
    shown,
    onShown: shownChanged.on,
    onOpened: opened.on,
    onPage: pageChanged.on,
    sendToPage: tell,
    cardPlacement: frame.cardPlacement,
    letOthersAbove: frame.letOthersAbove,
    stop: () => stopAll(stops.splice(0)),
  }
}
