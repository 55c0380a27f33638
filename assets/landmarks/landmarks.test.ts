/*
 * Makes landmark files through the builder and reads them back, to check the size of the models
 * and the reach of the walls.
 */
import { expect, test } from 'vitest'
import { getCityConfig } from '@/core/cities'
import { decodeForcefields } from '@/world/collision/bakedForcefields'
import { mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import { tileIO } from '../cities/tiles/writeTile'
import { builder } from './index'
import { landmarkModels } from './models'

test('every model that the city table names stands on the ground in its true size', async () => {
  expect(new Set(landmarkModels.map(({ path }) => path)).size).toBe(5)
  for (const { path, scale, landmark } of landmarkModels) {
    const document = await (await tileIO()).readBinary((await builder.make(path)) as Uint8Array)
    const position = document.getRoot().listMeshes()[0].listPrimitives()[0].getAttribute('POSITION')
    const [min, max] = [position?.getMin([]) ?? [], position?.getMax([]) ?? []]
    // The file holds the landmark divided by `scale`, so multiplying gives metres again: the
    // lowest point must lie within 1 m of the ground, the highest within 2 m of the landmark's
    // height.
    expect(Math.abs(min[1] * scale), path).toBeLessThan(1)
    expect(Math.abs(max[1] * scale - landmark.height), path).toBeLessThan(2)
  }
})

test.each(['paris', 'tokyo'] as const)('birds bump into the tower of %s', async (city) => {
  const folder = `${getCityConfig(city).assets.tiles.slice(2)}optimized/`
  // A path the builder doesn't know gives null and so an empty text, on which `JSON.parse` throws
  // and fails the test.
  const read = async (name: string) => String(Buffer.from((await builder.make(folder + name)) ?? []))
  const { keys } = JSON.parse(await read('landmark_forcefields_index.json'))
  const walls = decodeForcefields(await read(`${keys[0]}_forcefields.json`), mergeForcefieldConfig(city))?.circles ?? []
  expect(walls.length).toBeGreaterThan(12)
  expect(Math.max(...walls.map(({ yMax }) => yMax))).toBeGreaterThan(0) // height 0 is 300 m above the ground
})
