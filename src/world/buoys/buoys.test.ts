import { Matrix4, PlaneGeometry, Vector3 } from 'three'
import { expect, it } from 'vitest'
import { tileWith } from '../testTile'
import { Buoys } from './Buoys'

/** A river of 100 × 40 quads across the tile and its neighbours, 30 above the ground. */
const river = (width = 400, pieces = 40) =>
  new PlaneGeometry(3000, width, 100, pieces).rotateX(-Math.PI / 2).translate(0, 30, 0)

function places(buoys: Buoys): Vector3[] {
  const matrix = new Matrix4()
  return Array.from({ length: buoys.container.count }, (_, i) => {
    buoys.container.getMatrixAt(i, matrix)
    return new Vector3().setFromMatrixPosition(matrix)
  })
}

it('buoys float on the water of their tile, far apart, and in the same places on the next visit', () => {
  const buoys = new Buoys()
  const tile = tileWith([river(), river()])
  buoys.createBuoysForTile(tile, 1000)
  const found = places(buoys)
  expect(found.length).toBeGreaterThan(1)
  expect(found.length).toBeLessThanOrEqual(8)
  for (const place of found) {
    expect(Math.abs(place.x - tile.center.x)).toBeLessThanOrEqual(500)
    expect(Math.abs(place.z - tile.center.z)).toBeLessThanOrEqual(200)
    expect(place.y).toBeCloseTo(30 + 1 - 150)
    const others = found.filter((other) => other !== place)
    expect(Math.min(...others.map(({ x, z }) => Math.hypot(x - place.x, z - place.z)))).toBeGreaterThanOrEqual(200)
  }
  buoys.removeFromTile(tile.section.tileKey)
  expect(places(buoys)).toEqual([])
  buoys.createBuoysForTile(tileWith([], { gx: 7 }), 1000)
  buoys.createBuoysForTile(tile, 1000)
  expect(places(buoys)).toEqual(found)
})

it('buoys need water that is wide enough', () => {
  const buoys = new Buoys()
  buoys.createBuoysForTile(tileWith([river(20, 10), river(50, 1), new PlaneGeometry()]), 1000)
  expect(places(buoys)).toEqual([])
})
