/*
 * Times what a coo, its listeners and the seeds cost a frame, with nothing drawn. One helper does
 * the timing and hands its samples to the bench. The cases run in order and share scene, camera
 * and bird, so the crowd is asked about the coo as the first case left it.
 */
import { Object3D, PerspectiveCamera, Scene, Vector3 } from 'three'
import type { Bench } from '../scripts/bench'
import { CooEffectManager } from '../src/game/coo/CooEffectManager'
import { PickupManager } from '../src/game/seeds/PickupManager'
import { buildWorldConfig } from '../src/state/worldConfig'

const FRAMES = 1000

/**
 * Measures a coo through a crowd, and seeds in as many sections as a game loads. Each sample is the mean of 1,000
 * frames.
 */
export default function (bench: Bench): void {
  const scene = new Scene()
  const camera = new PerspectiveCamera()
  // Of 40 rounds the first 10 are dropped, which leaves 30 samples.
  const measure = (what: string, frame: () => void) => {
    const samples: number[] = []
    for (let round = 0; round < 40; round++) {
      const from = performance.now()
      for (let i = 0; i < FRAMES; i++) frame()
      samples.push((performance.now() - from) / FRAMES)
    }
    bench.times(what, samples.slice(10), 0.1) // the first rounds warm up
  }

  const bird = Object.assign(new Object3D(), { velocity: new Vector3(0, 0, 40) })
  const voice = new CooEffectManager(scene)
  measure('coo', () => {
    // Starts the next coo as soon as one has ended, so that the frames don't measure an idle
    // effect.
    if (!voice.cooEffect.isAnimating) voice.startCooing(bird, 3)
    voice.updateCooEffect(bird, 1 / 60, camera)
  })
  for (const crowd of [1000, 5000]) {
    const places = Array.from({ length: crowd }, () => new Vector3().random().multiplyScalar(500))
    measure(`coo heard by ${crowd} pigeons`, () => {
      for (const place of places) voice.cooEffect.reaches(place)
    })
  }

  const seeds = new PickupManager(scene, camera, buildWorldConfig(), () => {})
  for (let gx = -3; gx <= 3; gx++) for (let gz = -3; gz <= 3; gz++) seeds.createPickupsForGridSection(gx, gz)
  measure(`${seeds.getActivePickups().length} groups of seeds`, () => {
    // The camera moves 0.7 a frame and wraps at 100, so it stays among the sections loaded above,
    // however many frames run.
    camera.position.x = (camera.position.x + 0.7) % 100
    seeds.updatePickups(1 / 60, bird.position)
    seeds.checkPickupCollision(bird)
  })
}
