import type { Bench } from '../scripts/bench'
import { GRAPHICS_SETTINGS_KEY } from '../src/core/device/graphicsQuality'
import { play } from '../tests/browser/game'

const LONGEST_SEARCH_MS = 20 * 60_000

/** The autopilot follows its clues to the soulmate. Nobody tells it more than a player hears. Undrawn, in real time. */
export default async function (bench: Bench): Promise<void> {
  if (!bench.long) return
  const page = await bench.open('/?seed=1')
  await play(page)
  await page.evaluate((key) => {
    const { game } = window
    if (!game) return
    localStorage.setItem(key, JSON.stringify({ clueDropPercent: 20 }))
    game.graphics.apply()
    game.loop.contextLost = true
    game.autopilot.toggle(true)
  }, GRAPHICS_SETTINGS_KEY)
  const from = Date.now()
  const search = () =>
    page.evaluate(() => {
      const { store, clock } = window.game ?? {}
      const { position } = store?.player ?? { position: { x: 0, z: 0 } }
      const home = store?.soulmateGridSection ?? { x: 0, z: 0 }
      return {
        isFound: store?.hasFoundSoulmate,
        seconds: clock?.elapsedTime ?? 0,
        clues: store?.cluesReceived,
        score: store?.currentScore,
        distance: Math.hypot(position.x / 100 - home.x - 0.5, position.z / 100 - home.z - 0.5),
      }
    })
  let now = await search()
  for (let minute = 0; !now.isFound && Date.now() - from < LONGEST_SEARCH_MS; minute++) {
    const { distance, score, clues } = now
    bench.count(`after ${minute} minutes`, `${distance.toFixed()} sections away, ${clues} clues, ${score} pigeons`)
    for (let i = 0; i < 30 && !now.isFound; i++) {
      await page.waitForTimeout(2000)
      now = await search()
    }
  }
  if (!now.isFound) throw new Error('The soulmate was not found.')
  bench.count('soulmate found', `after ${now.seconds.toFixed()} s, ${now.clues} clues, ${now.score} pigeons`)
}
