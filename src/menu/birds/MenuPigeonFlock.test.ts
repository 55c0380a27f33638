import { expect, test } from 'vitest'
import { MenuPigeonFlock } from './MenuPigeonFlock'

const options = {
  pigeonCount: 5,
  scale: 0.5,
  space: [
    [-9, -1.5, -1],
    [11, 2.5, 2],
  ],
  speedRange: { min: 1.2, max: 2 },
} as const

test('birds keep turning to new places, and never leave their space', () => {
  const flock = new MenuPigeonFlock(null, { ...options, seed: 3 })
  const headings = new Set<number>()
  for (let frame = 0; frame < 20_000; frame++) {
    flock.update(0, 0.05)
    for (const { position, heading } of flock.pigeons) {
      headings.add(Math.round(heading))
      const isInside = position.toArray().every((value, axis) => {
        const [min, max] = options.space
        return value >= min[axis] - 0.2 && value <= max[axis] + 0.2
      })
      if (!isInside) expect(position.toArray(), `frame ${frame}`).toBe('inside')
    }
  }
  expect(headings.size).toBe(7) // every direction, in steps of one radian
})

test('a seed gives the same flock again, and a long pause counts as one short step', () => {
  const places = (seed: number, dt: number) => {
    const flock = new MenuPigeonFlock(null, { ...options, seed })
    flock.update(0, dt)
    return flock.pigeons.map(({ position }) => position.toArray())
  }
  expect(places(0, 5)).toEqual(places(0, 0.1))
  expect(places(0, 5)).not.toEqual(places(1, 5))
})
