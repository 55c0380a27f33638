import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { GAMEPAD_BUTTONS } from '@/input/gamepad/gamepadNames'
import { CITY, play } from './game'
import { plugInPad, pressPad } from './menus'

const { A, DPAD_DOWN, DPAD_RIGHT } = GAMEPAD_BUTTONS

/** What moves through the settings: a press each. */
interface Device {
  down(): Promise<unknown>
  right(): Promise<unknown>
  press(): Promise<unknown>
}

/** Every row is reached and changed by keyboard alone and by gamepad alone, and is as it was left after a reload. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 1000, height: 700 } })
  page.setDefaultTimeout(60_000)
  page.on('pageerror', (error) => console.error(error))
  await openSettings(page, address)
  const key = (code: string) => () => page.keyboard.press(code)
  const before = await walk(page, { down: key('ArrowDown'), right: key('ArrowRight'), press: key('Enter') })
  assert.ok(before.size > 20, [...before.keys()].join())
  before.set('Quality', 'Custom') // the rows below it were changed since

  await openSettings(page, address)
  const after = await walk(page, { down: key('ArrowDown'), right: async () => {}, press: key('Enter') }, false)
  for (const [name, value] of before) assert.equal(after.get(name), value, `${name} after a reload`)

  const language = page.locator('select').first()
  await language.selectOption({ label: 'Deutsch' })
  await page.waitForSelector('h2:text-is("Einstellungen")')
  await page.reload()
  await page.getByRole('button', { name: 'Einstellungen' }).waitFor()

  const padPage = await browser.newPage({ viewport: { width: 1000, height: 700 } })
  await plugInPad(padPage)
  await openSettings(padPage, address)
  const pad = (button: number) => () => pressPad(padPage, button)
  const byPad = await walk(padPage, { down: pad(DPAD_DOWN), right: pad(DPAD_RIGHT), press: pad(A) })
  assert.ok(byPad.has('Right Stick') && !byPad.has('Mouse Turn') && !byPad.has('Remap Keys'))
  await padPage.close()

  await page.evaluate(() => localStorage.clear())
  await followsInGame(page, address)
}

async function openSettings(page: Page, address: string): Promise<void> {
  await page.goto(address)
  await page.waitForSelector('.splash-screen')
  await page.click('.splash-screen')
  await page.waitForSelector('.splash-screen', { state: 'detached' })
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.waitForSelector('.settings-content')
  await page.waitForTimeout(400) // a pad's first press may be meant for the screen before
}

/** The row that has the focus: its name, and what it is set to. */
const focused = (page: Page) =>
  page.evaluate(async () => {
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    const row = document.activeElement
    const name = row?.querySelector('span')?.textContent ?? row?.textContent?.replace(/[−+]/, '').trim() ?? ''
    const value = row?.querySelector('[aria-pressed=true], output')?.textContent ?? row?.querySelector('select')?.value
    return { name, value, isHeader: row?.matches('.header') === true }
  })

/** From the first row to the last. Opens each section on the way, and changes whatever has a value. */
async function walk(page: Page, device: Device, isChanging = true): Promise<Map<string, string | undefined>> {
  const values = new Map<string, string | undefined>()
  for (;;) {
    await device.down()
    const row = await focused(page)
    if (row.name === 'Close') return values
    if (row.name === 'Remap Keys' || row.name === 'Language') continue
    if (row.isHeader || row.name === 'Advanced') await device.press()
    else if (isChanging) {
      if (row.value?.endsWith('%')) await device.right()
      else await device.press()
      const { value } = await focused(page)
      const isAtItsEnd = row.value === '100%' && value === '100%' // volumes
      assert.ok(isAtItsEnd || value !== row.value, `${row.name} stays at ${value}`)
      values.set(row.name, value)
    } else values.set(row.name, row.value)
  }
}

/** What is changed over a paused game is in effect before it goes on. */
async function followsInGame(page: Page, address: string): Promise<void> {
  await page.goto(address + CITY)
  await play(page)
  await page.evaluate(() => window.game?.pause.toggle())
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('button', { name: 'Controls' }).click()
  await page.locator('.door').click()
  const land = page.locator('li', { hasText: 'Land' }).locator('button').first()
  await land.click()
  await page.keyboard.press('KeyG')
  assert.equal((await land.textContent())?.trim(), 'G')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await page.waitForSelector('.settings-overlay', { state: 'detached' })
  const game = await page.evaluate(() => ({
    isPaused: window.game?.store.isPaused,
    land: window.game?.store.keyBindings.land,
  }))
  assert.deepEqual(game, { isPaused: true, land: ['KeyG'] })
}
