import { PerspectiveCamera, Scene, Vector3 } from 'three'
import type { Bench } from '../scripts/bench'
import { WindSystem } from '../src/core/wind'
import { AmbientParticles } from '../src/world/ambience/AmbientParticles'
import { EdgeBarrier } from '../src/world/ambience/EdgeBarrier'
import { PlaneTrails } from '../src/world/ambience/PlaneTrails'
import { Rain } from '../src/world/ambience/Rain'
import { Stars } from '../src/world/ambience/Stars'
import { VolumetricClouds } from '../src/world/ambience/VolumetricClouds'

const FRAMES = 10_000
const FRAME = 1 / 60
const SPEED = 38 // m/s

/**
 * Measures weather, stars and the edge of the world, one by one and all together. Each sample is the mean of 10,000
 * frames.
 */
export default async function (bench: Bench): Promise<void> {
  const scene = new Scene()
  const camera = new PerspectiveCamera()
  const bird = new Vector3(100, 100, 0)
  const wind = new WindSystem().getWindInfo()
  const rain = new Rain(scene)
  const clouds = new VolumetricClouds(scene)
  const snow = new AmbientParticles(scene)
  const stars = new Stars(scene)
  const contrails = new PlaneTrails(scene)
  const walls = new EdgeBarrier(scene, { min_x: 0, max_x: 18_276, min_z: 0, max_z: 15_230 })
  rain.forceRainVisible(true)
  snow.setAmbient({ type: 'snow', density: 0.18 })
  stars.setEnabled(true)
  clouds.setEnabled(true)
  contrails.setActive(true)

  const kinds = {
    rain: () => rain.update(camera, FRAME, wind, 0),
    clouds: () => clouds.update(bird, FRAME, wind, 0),
    snow: () => snow.update(FRAME, 0),
    stars: () => stars.update(FRAME),
    contrails: () => contrails.update(FRAME),
    'edge of the world': () => walls.update(bird, FRAME, 0),
  }
  const measure = (what: string, frame: () => void, aim?: number) => {
    const samples: number[] = []
    for (let round = 0; round < 15; round++) {
      const from = performance.now()
      for (let i = 0; i < FRAMES; i++) {
        bird.z = (bird.z + SPEED * FRAME) % 15_000
        frame()
      }
      samples.push((performance.now() - from) / FRAMES)
    }
    bench.times(what, samples.slice(5), aim) // the first rounds warm up
  }
  for (const [what, frame] of Object.entries(kinds)) measure(what, frame)
  const all = Object.values(kinds)
  const moveAll = () => {
    for (const frame of all) frame()
  }
  measure('all of it', moveAll, 0.5)
  bench.count('draw calls', scene.children.filter(({ visible }) => visible).length)
  await bench.time('the shapes of the clouds, once a game', () => new VolumetricClouds(new Scene()).setEnabled(true))
}
