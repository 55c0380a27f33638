/*
 * Leaves the flying to the autopilot and looks into the page about every two seconds until the
 * soulmate is found. A new clue decides whether the bird is sent in a circle or left alone. The
 * last clue and the remaining turns are kept here, not in the page. The limit counts real time,
 * while the reports use the clock of the game.
 */
import type { Bench } from '../scripts/bench'
import { GRAPHICS_SETTINGS_KEY } from '../src/core/device/graphicsQuality'
import texts from '../src/i18n/locales/en.json'
import { play } from '../tests/tools'

const CIRCLE = ['north', 'northeast', 'east', 'southeast', 'south', 'southwest', 'west', 'northwest']
const LONGEST_SEARCH_MS = 20 * 60_000

/** Lets the autopilot find the soulmate by what a player hears. That takes minutes, though nothing is drawn. */
export default async function (bench: Bench): Promise<void> {
  if (!bench.long) return
  const page = await bench.open('/?seed=1')
  await play(page)
  // The function runs in the page and can't see imports of this module, so the key is passed in.
  await page.evaluate((key) => {
    const { game } = window
    if (!game) return
    localStorage.setItem(key, JSON.stringify({ clueDropPercent: 20 }))
    // Comes after the setting has been written, so that it can take effect in the running game.
    game.graphics.apply()
    game.loop.contextLost = true
    game.autopilot.toggle(true)
  }, GRAPHICS_SETTINGS_KEY)
  const search = () =>
    page.evaluate(() => {
      const { store, clock } = window.game ?? {}
      const { position } = store?.player ?? { position: { x: 0, z: 0 } }
      const home = store?.soulmateGridSection ?? { x: 0, z: 0 }
      // Distance in sections of 100 units to the middle of the home section: x = 250 with home.x =
      // 2 gives 2.5 - 2 - 0.5 = 0.
      return {
        isFound: store?.hasFoundSoulmate,
        seconds: clock?.elapsedTime ?? 0,
        clues: store?.cluesReceived,
        score: store?.currentScore,
        distance: Math.hypot(position.x / 100 - home.x - 0.5, position.z / 100 - home.z - 0.5),
        heard: [...document.querySelectorAll('.pigeon-clue-text')].at(-1)?.textContent ?? '',
      }
    })
  const turnTo = (direction: string) =>
    page.evaluate((way) => window.game?.autopilot.manager.followClueDirection(way), direction)

  const from = Date.now()
  let now = await search()
  let lastHeard = ''
  let turns = 0
  for (let look = 0; !now.isFound && Date.now() - from < LONGEST_SEARCH_MS; look++) {
    const { distance, score, clues, heard } = now
    // Thirty looks of two seconds make a report about once a minute.
    if (look % 30 === 0) {
      const place = `${distance.toFixed()} sections away, ${clues} clues, ${score} pigeons`
      bench.count(`after ${(now.seconds / 60).toFixed(1)} minutes`, place)
    }
    // The autopilot follows directions. When a clue says that the soulmate is close, it flies in a circle instead.
    if (heard && heard !== lastHeard) turns = texts.clues.close.includes(heard) ? 12 : 0
    lastHeard = heard
    // Counts down, so the circle is flown backwards through the list: 12 % 8 = 4 is south, then
    // come southeast and east. Twelve turns make one and a half circles. A new clue that is not a
    // close one ends them early.
    if (turns > 0) await turnTo(CIRCLE[turns-- % CIRCLE.length])
    await page.waitForTimeout(2000)
    now = await search()
  }
  if (!now.isFound) throw new Error('The soulmate was not found.')
  bench.count('soulmate found', `after ${now.seconds.toFixed()} s, ${now.clues} clues, ${now.score} pigeons`)
}
