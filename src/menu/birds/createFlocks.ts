import { type BufferGeometry, Group } from 'three'
import type { Scenery } from '../scenery'
import { type FlockOptions, MenuPigeonFlock } from './MenuPigeonFlock'

/** One flock far away, one around the posts, and one close to the viewer. */
const FLOCKS: readonly FlockOptions[] = [
  {
    pigeonCount: 12,
    scale: 0.22,
    space: [
      [-5.5, -1, -10],
      [8.5, 9, -3],
    ],
    speedRange: { min: 0.3, max: 0.5 },
  },
  {
    pigeonCount: 5,
    scale: 0.45,
    space: [
      [-10, -0.5, -2],
      [10, 5.5, 3],
    ],
    speedRange: { min: 0.8, max: 1.4 },
  },
  {
    pigeonCount: 3,
    scale: 0.6,
    space: [
      [-9, -1.5, -1],
      [11, 2.5, 2],
    ],
    speedRange: { min: 1.2, max: 2 },
  },
]

export function createFlocks(model: BufferGeometry | null): Scenery {
  const flocks = FLOCKS.map((options) => new MenuPigeonFlock(model, options))
  return {
    object: new Group().add(...flocks.map(({ object }) => object)),
    update(time, dt) {
      for (const flock of flocks) flock.update(time, dt)
    },
    dispose() {
      for (const flock of flocks) flock.dispose()
      model?.dispose()
    },
  }
}
