import { expect, it } from 'vitest'
import { calculateWindsockPosition } from './WindsockManager'

it("a windsock stands near one of its tile's corners, always the same", () => {
  const corners = new Set<string>()
  for (let x = 500; x < 20_000; x += 1000) {
    const place = calculateWindsockPosition(x, 3500, 1000)
    expect([Math.abs(place.x - x), Math.abs(place.z - 3500)]).toEqual([400, 400])
    expect(calculateWindsockPosition(x, 3500, 1000)).toEqual(place)
    corners.add(`${Math.sign(place.x - x)} ${Math.sign(place.z - 3500)}`)
  }
  expect(corners.size).toBe(4)
})
