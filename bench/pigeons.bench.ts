import type { Bench } from '../scripts/bench'
import { startSky } from '../src/game/pigeons/testSky'

const FRAMES = 300

/** Script only: the sky is as full as in a game, and larger for more birds. Each sample is the mean of a second. */
export default async function (bench: Bench): Promise<void> {
  for (const birds of [500, 1000, 5000]) {
    const { pigeons, sections, flock, camera, bird } = startSky()
    camera.position.copy(bird.position)
    sections.initializeGridSections()
    for (let radius = 3; pigeons.allActivePigeons.length < birds; radius++) sections.loadSectionsInRadius(radius)
    const { length } = pigeons.allActivePigeons
    const samples = { fly: [] as number[], show: [] as number[] }
    for (let frame = 0; frame < FRAMES; frame++) {
      const from = performance.now()
      pigeons.updatePigeons()
      const between = performance.now()
      flock.show(pigeons.allActivePigeons, camera)
      samples.fly.push(between - from)
      samples.show.push(performance.now() - between)
    }
    bench.times(`${length} pigeons fly`, samples.fly, birds / 1000)
    bench.times(`${flock.mesh.count} of them are drawn`, samples.show)
  }

  const { sections, bird } = startSky()
  sections.initializeGridSections()
  const cross = () => {
    bird.position.x += 100
    bird.position.z += 100
    sections.checkPigeonGridSectionTransition()
  }
  await bench.time('nine sections come, nine go', cross, { aim: 4 })
}
