import { UI_LANGS } from '@tovrane/i18n'
import type { FrameLocator, Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { WindowState } from '../dev/desktop/test-side'
import type { TovraneApi } from '../src/bridge/api'
import type { PageCall } from '../src/shared/messages'
import { netState } from '../src/shared/net-messages'
import { notchText } from '../src/shared/net-status'
import type { WindowEntry } from '../src/shared/window-entry'
import type { Tovrane } from './app'

/** One window of the app as a person meets it. What a test does in a window again and again gets a name here. */
export class AppWindow {
  constructor(
    protected readonly app: Tovrane,
    readonly entry: WindowEntry,
    /** Which one of several, in the order they were created: there is an overlay for each display. */
    private readonly place = 0,
  ) {}

  /** The window's page, for Playwright: `home.page.getByRole('button', { name: 'Send' }).click()`. */
  get page(): FrameLocator {
    return this.element.contentFrame()
  }

  /** The window itself on the desktop. */
  get element(): Locator {
    const desktop: Page = this.app.page
    return desktop.locator(`iframe[data-page="${this.entry}"]`).nth(this.place)
  }

  /** Waits until the window shows this text. */
  async shows(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).first().waitFor()
  }

  /** Waits until nothing in it moves any more but what never ends. */
  async settles(): Promise<void> {
    await this.page.locator('html').evaluate(() => {
      const endless = (animation: Animation) => animation.effect?.getTiming().iterations === Infinity
      return Promise.allSettled(document.getAnimations().map((animation) => endless(animation) || animation.finished))
    })
  }

  button(name: string | RegExp): Locator {
    return this.page.getByRole('button', { name })
  }

  /** Brings the pointer onto a button as a hand does: a window that lets the mouse through takes it only from then on. */
  async pointAt(name: string | RegExp): Promise<void> {
    const button = this.button(name)
    const isReached = async () => {
      const box = await button.boundingBox()
      if (!box) return false
      await this.app.mouse.move(box.x + box.width / 2 + 5 * Math.random(), box.y + box.height / 2)
      return button.evaluate((element) => element.matches(':hover'))
    }
    await expect.poll(isReached).toBe(true)
  }

  /** Asks the core what this window's page may ask. */
  async asks<T extends {}, Answer>({ name }: PageCall<T, Answer>, payload: T): Promise<Answer> {
    // The page itself: before it loads there is an empty one, which goes away under the call.
    const answer = await this.page.locator('#root').evaluate(
      (_root, [call, sent]) => {
        const { tovrane } = window as unknown as { tovrane: TovraneApi }
        return tovrane.invoke(call, sent)
      },
      [name, payload] as const,
    )
    return answer as Answer
  }

  async state(): Promise<WindowState | undefined> {
    const windows = await this.app.desktop.windows()
    return windows.filter((window) => window.page === this.entry)[this.place]
  }
}

export class HomeWindow extends AppWindow {
  /** Opens it at a route such as "chat" or "settings/general", or where it was last. */
  async open(route?: string): Promise<this> {
    await this.app.hooks.openHome(route)
    return this
  }

  /** Waits until the connection stands as these words say, in any of the app's languages. */
  async connection(words: string): Promise<void> {
    const inAnyLanguage = async () => {
      const status = await this.asks(netState, true)
      return UI_LANGS.map((lang) => notchText(lang, status))
    }
    await expect.poll(inAnyLanguage).toContain(words)
  }

  /** Moves the pointer onto the card of a first step: until it is there, a press goes to what lies beneath. */
  async pointAtCard(): Promise<void> {
    const { x = 0, y = 0, width = 0 } = (await this.element.boundingBox()) ?? {}
    await this.app.mouse.move(x + width / 2, y + 80)
    await expect.poll(() => this.element.evaluate((frame) => frame.parentElement?.style.pointerEvents)).toBe('auto')
  }

  /** Opens a tab of the title bar, "Home" or "Chat" in the interface's language. */
  async tab(name: string): Promise<void> {
    await this.page.getByRole('tab', { name, exact: true }).click()
  }
}
