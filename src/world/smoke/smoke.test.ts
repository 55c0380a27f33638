import { PlaneGeometry } from 'three'
import { expect, it } from 'vitest'
import { pointInTriangle } from '../collision/planar'
import { tileWith } from '../testTile'
import { ChimneySmoke } from './ChimneySmoke'

const lake = (width: number, x: number) => new PlaneGeometry(width, 4000).rotateX(-Math.PI / 2).translate(x, 0, 0)
const feetOn = (smoke: ChimneySmoke, tileKey: string) =>
  smoke.tilePlumes.get(tileKey)?.map(({ foot }) => ({ x: foot.x - 2500, y: foot.y + 150, z: foot.z - 3500 })) ?? []

it('rises from three places near the middle of a tile, the same on every visit', () => {
  const smoke = new ChimneySmoke()
  const tile = tileWith([])
  smoke.loadForTile(tile)
  const before = feetOn(smoke, tile.section.tileKey)
  expect(before).toHaveLength(3)
  for (const { x, y, z } of before) {
    expect(Math.max(Math.abs(x), Math.abs(z))).toBeLessThanOrEqual(600)
    expect(y >= 40 && y <= 70).toBe(true)
  }
  smoke.unloadForTile(tile.section.tileKey)
  expect(feetOn(smoke, tile.section.tileKey)).toEqual([])
  smoke.loadForTile(tile)
  expect(feetOn(smoke, tile.section.tileKey)).toEqual(before)
})

it.each([
  ['they cover half of the tile', lake(2000, 1000), 3],
  ['they cover all of it, without an index', lake(4000, 0).toNonIndexed(), 0],
])('never rises out of water or a lawn: %s', (_, open, plumes) => {
  for (let gx = 0; gx < 10; gx++) {
    const tile = tileWith([open], { gx })
    for (const place of [tile, { ...tile, water: [], lawns: tile.water }]) {
      const smoke = new ChimneySmoke()
      smoke.loadForTile(place)
      const feet = smoke.tilePlumes.get(tile.section.tileKey) ?? []
      expect(feet.length).toBeLessThanOrEqual(plumes)
      for (const { foot } of feet) expect(foot.x).toBeLessThan(tile.center.x)
    }
  }
})

it('stays unchanged when another tile is removed', () => {
  const smoke = new ChimneySmoke()
  const [first, second, third] = [0, 1, 2].map((gx) => tileWith([], { gx }))
  const numbers = ({ section }: typeof first) => smoke.tilePlumes.get(section.tileKey)?.map(({ number }) => number)
  smoke.loadForTile(first)
  smoke.loadForTile(second)
  smoke.unloadForTile(first.section.tileKey)
  smoke.loadForTile(third)
  expect([numbers(second), numbers(third)]).toEqual([
    [3, 4, 5],
    [0, 1, 2],
  ])
})

it.each([
  ['inside', 1, 1, true],
  ['on an edge', 2, 0, true],
  ['outside', 3, 3, false],
])('recognises a point %s of a triangle, whichever way its corners run', (_, x, z, isInside) => {
  expect(pointInTriangle(x, z, 0, 0, 4, 0, 0, 4)).toBe(isInside)
  expect(pointInTriangle(x, z, 0, 0, 0, 4, 4, 0)).toBe(isInside)
})
