import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { APP_SETTINGS_SECTIONS } from '../src/shared/app-route'
import { AppearanceSchema } from '../src/shared/appearance'
import { homeAsk } from '../src/shared/ask-messages'
import { historyState } from '../src/shared/history-messages'
import { SettingsSchema } from '../src/shared/settings'
import { startTovrane, type Tovrane } from './app'

const english = { voice: { uiLang: 'en' } } as const

/** The fields of a record with their paths, such as "voice.speed". */
function fieldsOf(record: object, path = ''): [string, unknown][] {
  return Object.entries(record).flatMap(([key, value]: [string, unknown]) =>
    typeof value === 'object' && value !== null ? fieldsOf(value, `${path}${key}.`) : [[path + key, value]],
  )
}

/** How each control of each page stands, by the name that a screen reader says. */
async function controls({ home }: Tovrane): Promise<Record<string, string[]>> {
  const pages: Record<string, string[]> = {}
  for (const section of APP_SETTINGS_SECTIONS) {
    const { page } = await home.open(`settings/${section}`)
    await page.locator(`.tv-set-nav [aria-current]`).waitFor()
    // The desktop's browser gives the microphones new ids with each start.
    const all = page.locator('.tv-set-page :is(button:not(.ctl-menu-button), input:not([aria-hidden]))')
    pages[section] = await all.evaluateAll((found) =>
      found.map((control) => {
        const state = control.getAttribute('aria-checked') ?? control.getAttribute('aria-pressed') ?? ''
        const name = control.ariaLabel ?? control.textContent
        return `${name || 'NAMELESS'}: ${control instanceof HTMLInputElement ? control.value : state}`
      }),
    )
  }
  return pages
}

test('every setting takes hold at once, in the file and in the other windows, and is there after a restart', async () => {
  const app = await startTovrane({ settings: english })
  const { page } = app.home
  const press = (role: 'radio' | 'switch' | 'button' | 'menuitemradio', name: string | RegExp) => page.getByRole(role, { name }).click()
  const swatch = (group: string, name: string) => page.getByRole('group', { name: group }).getByRole('button', { name }).click()

  await app.home.open('settings/look')
  await swatch('Companion color', 'Pink')
  await press('radio', 'Arrow')
  await page.getByRole('slider', { name: 'Companion size' }).press('End')
  await press('switch', 'Same as the companion')
  await swatch('Own ring color', 'Teal')
  await press('radio', 'Clean')
  await page.getByRole('slider', { name: "Size of the ring's label" }).press('Home')
  await press('radio', 'Dark')
  for (const name of ['Hide the companion', 'Calm companion', 'Less animation']) await press('switch', new RegExp(name))
  await press('button', 'Voice')
  await press('radio', /^Female/)
  await press('radio', 'Uzbek')
  await page.getByRole('slider', { name: 'Speech speed' }).press('ArrowLeft')
  await press('button', 'Same as the system')
  await press('menuitemradio', 'Fake Audio Input 1')
  await press('button', 'Keys')
  await press('radio', 'option and shift')
  await press('button', 'Letter H, change')
  await press('button', /^J$/)
  await press('button', 'Privacy')
  await press('switch', 'Show Tovrane in screen recordings')
  await press('button', 'General')
  await press('radio', 'Formal')
  for (const name of ['Quiet mode', 'Quiet on calls', 'Sounds', 'Open at login']) await press('switch', name)
  await press('radio', 'Русский')
  await app.home.shows('Язык приложения')

  const file = () => JSON.parse(readFileSync(join(app.userData, 'settings.json'), 'utf8')) as { deviceId: string }
  const chosen = file()
  expect(await app.hooks.settings()).toEqual(chosen)
  const before = new Map(fieldsOf(SettingsSchema.parse({ deviceId: chosen.deviceId })))
  // The language is the one that a fresh install begins with; the test began with another.
  const untouched = fieldsOf(chosen).filter(([path, value]) => before.get(path) === value && !/^(onboarding|deviceId|settingsVersion)/.test(path))
  expect(untouched.map(([path]) => path)).toEqual(['appearance.captions', 'appearance.cursorLabels', 'voice.uiLang', 'profile.name'])
  expect(chosen).toMatchObject({
    appearance: { companionColor: '#F472B6', companionScale: 1.4, ringColor: '#2DD4BF', labelScale: 0.8, theme: 'dark' },
    hotkeys: { talk: 'alt+shift', homeKey: 'j' },
    voice: { uiLang: 'ru', voice: 1, speed: 0.9 },
  })
  await expect.poll(() => app.notch.page.locator('html').getAttribute('lang')).toBe('ru')
  expect(await app.overlay().page.locator('.companion-shape').first().evaluate((drop) => getComputedStyle(drop).fill)).toBe('rgb(244, 114, 182)')

  const shown = await controls(app)
  expect(Object.values(shown).flat().filter((control) => control.startsWith('NAMELESS'))).toEqual([])
  await app.restart()
  await app.home.connection('Готова')
  expect(await controls(app)).toEqual(shown)
  expect(file()).toEqual(chosen)
})

test('a voice is heard with the press that chooses it, and a speed left in mid-drag is kept', async () => {
  const app = await startTovrane({ settings: english })
  const { page } = await app.home.open('settings/voice')
  await app.home.connection('Ready')
  const heard = () => app.server.record.messages('voice.sample').map(({ lang, voice }) => [lang, voice])
  const chosen = async () => (await app.hooks.settings()).voice

  await page.getByRole('radio', { name: 'Female' }).click()
  await expect.poll(heard).toEqual([['en', 1]])
  await app.keyboard.press('ArrowRight')
  await expect.poll(chosen).toMatchObject({ voice: 0 })
  await page.getByRole('radio', { name: 'Uzbek' }).click()
  await page.getByRole('radio', { name: /^Male/ }).click()
  await expect.poll(heard).toEqual([['en', 1], ['uz', 0]])
  // There and back, before the core has answered.
  await page.getByRole('radio', { name: /male/i }).evaluateAll((voices) => voices.forEach((voice) => voice.dispatchEvent(new MouseEvent('click', { bubbles: true }))))

  const slider = await page.getByRole('slider', { name: 'Speech speed' }).boundingBox()
  if (!slider) throw new Error('the slider is not in sight')
  const y = slider.y + slider.height / 2
  await app.mouse.move(slider.x + slider.width / 2, y)
  await app.mouse.down()
  await app.mouse.move(slider.x + slider.width, y, { steps: 12 })
  await app.home.shows('1.5×')
  await app.home.open('settings/general')
  await app.mouse.up()
  await expect.poll(chosen).toMatchObject({ speed: 1.5, voice: 0 })
})

test('the chord and the letter chosen on the keys page open Home from then on', async () => {
  const app = await startTovrane({ person: true, settings: english })
  const { home, keyboard } = app
  const { page } = home
  const inSight = async () => (await home.state())?.visible
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('button', { name: 'Keys' }).click()
  await page.getByRole('radio', { name: 'control and shift' }).click()
  await page.getByRole('button', { name: 'Letter H, change' }).click()
  await keyboard.press('Escape')
  await page.getByRole('group', { name: 'Letter for the main window' }).waitFor({ state: 'detached' })
  expect(await inSight()).toBe(true)

  await keyboard.press('Enter')
  await page.getByRole('button', { name: 'P', exact: true }).click()
  await home.shows('Many apps use ⌃ ⇧ P for their own commands')
  await app.tap('Control+Shift+P')
  await expect.poll(inSight).toBe(false)
  await app.tap('Control+Shift+P')
  await expect.poll(inSight).toBe(true)
})

test('dead hotkeys lead to the permissions, and on Windows, which has none for them, to a restart', async () => {
  const mac = await startTovrane({ settings: english })
  const { page } = await mac.home.open('settings/keys')
  await page.getByRole('button', { name: 'Open permissions' }).click()
  await mac.home.shows('Input Monitoring')

  const windows = await startTovrane({ settings: english, platform: 'win32' })
  const keys = await windows.home.open('settings/keys')
  await keys.page.getByRole('button', { name: 'Restart' }).click()
  await expect.poll(() => windows.hooks.accessRelaunches()).toBe(1)
})

test('a colour shows everywhere while it is dragged, and the next mark has it', async () => {
  const app = await startTovrane({ settings: english })
  const { page } = await app.home.open('settings/look')
  const picker = page.locator('input[type=color]')
  const overlay = app.overlay().page
  const colorsOf = async () => [
    await page.locator('.tv-set-stage .companion-shape').evaluate((drop) => getComputedStyle(drop).fill),
    await page.locator('main').evaluate((main) => getComputedStyle(main).getPropertyValue('--accent')),
    await overlay.locator('.companion-shape').first().evaluate((drop) => getComputedStyle(drop).fill),
  ]
  await page.locator('.tv-set-stage .mark-pill:not(.mark-copy)').waitFor()
  for (const [hex, rgb] of [['#112233', 'rgb(17, 34, 51)'], ['#c04010', 'rgb(192, 64, 16)']] as const) {
    await picker.fill(hex)
    await expect.poll(colorsOf).toEqual([rgb, hex, rgb])
  }
  await page.getByRole('switch', { name: 'Same as the companion' }).click()
  await page.getByRole('button', { name: 'Orange' }).first().click()
  await expect.poll(async () => (await app.hooks.settings()).appearance).toMatchObject({ companionColor: '#FF8C1A', ringColor: '#c04010' })

  const target = { x: 400, y: 300, width: 100, height: 30 }
  await app.hooks.showStep({ displayId: '1', step: { label: 'Here', target, seed: 'one' } })
  await expect.poll(() => overlay.locator('.mark-strokes').evaluate((mark) => getComputedStyle(mark).stroke)).toBe('rgb(192, 64, 16)')

  await app.hooks.updateSettings({ appearance: { captions: false } })
  await page.getByRole('button', { name: 'Reset' }).click()
  await expect.poll(async () => (await app.hooks.settings()).appearance).toEqual(AppearanceSchema.parse({}))
})

test('permissions granted while Home is behind are there at the first glance back', async () => {
  const app = await startTovrane({ settings: english })
  const { hooks } = app
  await hooks.setPermissionProbe({ mic: 'granted', screen: 'denied', accessibility: true, hookRunning: false })
  const { page } = await app.home.open('settings/permissions')
  await app.home.shows('Left: Screen recording and Input monitoring')
  await app.home.shows('2/4')
  const open = page.getByRole('button', { name: 'Open settings: Screen recording' })
  await open.click()
  await app.home.shows('Checking…')
  expect(await hooks.openedSettingsUrls()).toEqual([expect.stringContaining('Privacy_ScreenCapture')])

  await app.sample('form').owner().click({ position: { x: 20, y: 60 } })
  await hooks.setPermissionProbe({ mic: 'granted', screen: 'granted', accessibility: true, hookRunning: true, screenAtLaunch: 'denied' })
  await page.getByRole('heading', { name: 'Permissions' }).click()
  await app.home.shows('Everything is allowed')
  expect([await open.count(), await page.getByRole('img', { name: 'Something is not allowed' }).count()]).toEqual([0, 0])
  await page.getByRole('button', { name: 'Restart' }).click()
  await expect.poll(() => hooks.accessRelaunches()).toBe(1)
})

test('conversations are deleted only after a question, and a failure is told as one', async () => {
  const app = await startTovrane({ realSignIn: true, settings: { ...english, onboarding: { done: true } } })
  const { home, keyboard } = app
  await app.signIn('anna@example.com')
  await home.connection('Ready')
  expect(await home.asks(homeAsk, { text: 'What is this?' })).toBe('sent')
  const { page } = await home.open('settings/privacy')
  const ask = page.getByRole('button', { name: 'Delete history' })
  const question = page.getByRole('group', { name: 'Delete all conversations?' })
  const left = async () => (await home.asks(historyState, true)).conversations.length
  await expect.poll(left).toBe(1)

  await ask.click()
  await keyboard.press('Escape')
  await question.waitFor({ state: 'detached' })
  expect((await home.state())?.visible).toBe(true)
  // The focus is back on the button, and "No" is where it goes first.
  await keyboard.press('Enter')
  await question.waitFor()
  await keyboard.press('Enter')
  await question.waitFor({ state: 'detached' })

  const works = app.server.onHttp('DELETE /conversations', () => ({ status: 500 }))
  await ask.click()
  await page.getByRole('button', { name: 'Yes, delete' }).click()
  await home.shows('Could not delete, try again')
  works()
  await ask.click()
  await page.getByRole('button', { name: 'Yes, delete' }).click()
  await home.shows('Conversations deleted')
  expect(await left()).toBe(0)

  await ask.click()
  await app.hooks.emitHotkey('home.toggle')
  await home.open()
  await question.waitFor({ state: 'detached' })
})
