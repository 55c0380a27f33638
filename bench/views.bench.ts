import type { Bench } from '../scripts/bench'
import type { FreeCamera } from '../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

const CITIES = ['london', 'amsterdam', 'paris', 'nyc', 'tokyo', '']

/** Counts triangles and draw calls at three places of each city, in four directions, as the game's camera sees them. */
export default async function (bench: Bench): Promise<void> {
  for (const city of CITIES) {
    const page = await bench.open(city ? `/?city=${city}&free` : '/?seed=7&free')
    await page.waitForFunction('window.game')
    const views = await page.evaluate(async () => {
      const { tilesX, tilesY, tileSize } = game.cityGrid.config
      const views: { calls: number; triangles: number }[] = []
      for (const [x, z] of [
        [0.5, 0.5],
        [0.4, 0.6],
        [0.6, 0.35],
      ])
        for (const turn of [0, 90, 180, 270])
          views.push(await game.still(x * tilesX * tileSize, 138, z * tilesY * tileSize, turn, -27))
      return views
    })
    const mean = (key: 'calls' | 'triangles') => views.reduce((sum, view) => sum + view[key], 0) / views.length
    bench.count(
      `${city || 'generated'}: triangles, draw calls`,
      `${Math.round(mean('triangles'))}, ${Math.round(mean('calls'))}`,
    )
    await page.close()
  }
}
