/*
 * Checks which roofs a diving bird is offered, how the range widens while one is on offer, and how
 * rarely the city is searched. diveTo supplies a city with one movable roof and no solid shapes,
 * and its search places that roof and runs one frame.
 */
import { expect, it } from 'vitest'
import type { RoofAnchor } from '@/world/roofs/Rooftops'
import { solidCity } from './collision/testTown'
import { startFlight } from './testFlight'

/** A diving bird with a roof ahead. `above`: its height over that roof. */
async function diveTo(above: number) {
  const anchor: RoofAnchor = { id: 'roof', x: 0, z: 0, ry: 0, roofY: 0 }
  let lift = 0
  const asked: number[][] = []
  const cityGrid = {
    ...solidCity([], 0).city,
    getRoofSwoopY: () => lift,
    getNearestRoofAnchor: (...where: number[]) => {
      asked.push(where)
      return Object.assign(anchor, { roofY: anchor.ry + lift })
    },
  }
  const { flight, bird, model } = await startFlight({ cityGrid })
  const raise = (metres: number) => {
    lift = metres
  }
  const search = (height = above) => {
    model.position.y = 0
    // Takes the lift off again, so that the bird is exactly `height` above the drawn roof: a model
    // at 300 with height 204 and lift 30 gives ry 66 and roofY 96.
    anchor.ry = model.getWorldPosition(bird.position.clone()).y - height - lift
    // Long enough to make a new search due in each call.
    flight.setDeltaTime(0.1)
    return flight.getLandingCandidate()
  }
  flight._swoopPitch = 0.1
  return { flight, bird, asked, raise, search }
}

it.each([
  [204, true],
  [205, false],
  [-320, true],
  [-321, false],
])('offers a roof %d units below the bird: %s', async (above, isOffered) => {
  const { search } = await diveTo(above)
  expect(search() !== null).toBe(isOffered)
})

it('keeps offering a roof a little beyond that range, until the dive ends', async () => {
  const { flight, search } = await diveTo(204)
  expect(search()).toMatchObject({ roofId: 'roof', r: 16 })
  expect(search(229)).not.toBeNull()
  // Losing the roof also ends the wider range, so the next search must come back within the narrow
  // one.
  expect(search(230)).toBeNull()
  expect(search(204)).not.toBeNull()
  flight._swoopPitch = 0.09
  expect(search(204)).toBeNull()
  flight._swoopPitch = 0.1
  // 210 was within the wider range, but the pause in the dive has dropped the offer.
  expect(search(210)).toBeNull()
})

it('searches a few times a second, and lets the mark rise with the city in between', async () => {
  const { flight, bird, asked, raise, search } = await diveTo(100)
  bird.rotation.y = Math.PI / 2
  const roof = search()
  expect(asked).toEqual([[expect.closeTo(bird.position.x + 280), expect.closeTo(bird.position.z), 130]])
  raise(30)
  flight.setDeltaTime(0.01)
  // Read before the next call, which changes this same record.
  const before = roof?.roofY ?? 0
  expect(flight.getLandingCandidate()).toBe(roof)
  expect(roof?.roofY).toBeCloseTo(before + 30)
  expect(asked).toHaveLength(1)
})
