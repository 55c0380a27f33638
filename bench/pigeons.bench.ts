import type { Bench } from '../scripts/bench'
import { startSky } from '../src/game/testSky'

const FRAMES = 300

/** Measures the scripts of flying pigeons. The sky is as full as in a game, and larger for more birds. */
export default async function (bench: Bench): Promise<void> {
  // These radii, in sections, give 500, 1,000 and 5,000 birds.
  for (const radius of [2, 3, 7]) {
    const { pigeons, sections, flock, camera, bird } = startSky()
    camera.position.copy(bird.position)
    sections.initializeGridSections()
    sections.loadSectionsInRadius(radius)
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
    bench.times(`${length} pigeons fly`, samples.fly, length / 1000)
    bench.times(`${flock.mesh.count} of them are drawn`, samples.show)
  }

  const { sections, bird } = startSky()
  sections.initializeGridSections()
  const cross = () => {
    bird.position.x += 100
    bird.position.z += 100
    sections.checkPigeonGridSectionTransition()
  }
  await bench.time('a section comes, nine go', cross, { aim: 4 })
}
