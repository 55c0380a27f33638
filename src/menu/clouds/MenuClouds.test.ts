/*
 * Checks the drawing order of the instances, and the way clouds re-enter after drifting out of the
 * area.
 */
import { Texture } from 'three'
import { expect, test } from 'vitest'
import { MenuClouds } from './MenuClouds'

test('clouds are drawn far to near, each puff over its own shadow', () => {
  const { object, clouds } = new MenuClouds(new Texture())
  const { form } = object.geometry.attributes
  for (let i = 1; i < form.count; i++) expect(form.getZ(i)).toBeGreaterThanOrEqual(form.getZ(i - 1))
  const puffs = clouds.flatMap(({ puffs }) => puffs)
  expect(form.count).toBe(2 * puffs.length)
  // A later place is drawn later, so this puts the puff on top of its shadow.
  expect(puffs.every(({ place, shadowPlace }) => place > shadowPlace)).toBe(true)
})

test('clouds that leave on the right come back on the left, within their band', () => {
  const clouds = new MenuClouds(new Texture(), { minY: 0, maxY: 3 })
  clouds.setViewport(16 / 9)
  const [cloud] = clouds.clouds
  const edge = clouds.bounds.width / 2 + 3 * cloud.size
  // Even the slowest cloud moves about 0.03 in the one second below, more than the 0.001 left to
  // the edge.
  cloud.x = edge - 0.001
  clouds.update(0, 1)
  expect(cloud.x).toBeCloseTo(-edge)
  expect(clouds.clouds.every(({ baseY }) => baseY >= 0 && baseY <= 3)).toBe(true)
})
