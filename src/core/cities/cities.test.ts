/*
 * Checks the finished records in `cityConfigs` and the functions that look them up or replace the
 * generated one. The records are built once, when the module loads, and the tests share them, so
 * order matters: the placeholder test has to run before the first `setProceduralCityConfig`, which
 * swaps the entry for good. The comparisons by `toBe` are about identity, since the records are
 * handed out without copying.
 */
import { expect, it, vi } from 'vitest'
import { cityConfigs, getCityConfig, getCityIds, setProceduralCityConfig } from '.'
import { POST_PROCESSING_DEFAULTS } from './derive'
import { rgb } from './values'

// Sizes are whole tiles times the city's tile size. New York has 10 columns and 11 rows of 1853
// units, which gives 18530 by 20383.
it.each([
  ['london-abridged', 6, 6, 9132, 9132],
  ['london', 12, 12, 18276, 18276],
  ['nyc', 10, 11, 18530, 20383],
  ['paris', 12, 7, 19308, 11263],
  ['tokyo', 12, 12, 23844, 23844],
  ['amsterdam', 6, 6, 6 * 1493.2310123880268, 6 * 1493.2310123880268],
] as const)('%s covers its tiles', (id, tilesX, tilesY, max_x, max_z) => {
  const { world, osm, validation } = cityConfigs[id]
  expect(world.bounds).toEqual({ min_x: 0, max_x, min_z: 0, max_z })
  expect(world.center).toEqual({ x: max_x / 2, z: max_z / 2 })
  expect(osm.baseTile).toEqual({ x: osm.tileBounds.minX, y: osm.tileBounds.minY })
  expect(validation).toMatchObject({ tilesX, tilesY, tileCount: tilesX * tilesY, worldAreaSqm: max_x * max_z })
})

it('knows the corners of a city on the globe', () => {
  const { bounds, center } = cityConfigs['london-abridged'].geographic
  expect(bounds.min_lat).toBeCloseTo(51.4677, 4)
  expect(bounds.max_lat).toBeCloseTo(51.5498, 4)
  expect(bounds.min_lon).toBeCloseTo(-0.1978, 4)
  expect(bounds.max_lon).toBeCloseTo(-0.0659, 4)
  expect(center.lat).toBeCloseTo((51.4677 + 51.5498) / 2, 4)
})

it('gives both maps of London one look', () => {
  // `toBe` demands the same object, not just equal values. It also shows that `deriveCityConfig`
  // completes `visuals` in place instead of replacing it.
  expect(cityConfigs.london.visuals).toBe(cityConfigs['london-abridged'].visuals)
})

it("finishes the picture with the city's own values over the defaults", () => {
  expect(cityConfigs.london.visuals.postProcessing).toEqual(POST_PROCESSING_DEFAULTS)
  expect(cityConfigs.paris.visuals.postProcessing).toEqual({
    ...POST_PROCESSING_DEFAULTS,
    edgeStrength: 0.4,
    filmGrainIntensity: 0.05,
    brightness: 1,
    sunRaysWarmth: rgb(1, 0.78, 0.52),
    sunDirection: { x: 0.55, y: 0.4, z: 0.3 },
    windowBloomEnabled: false,
  })
})

it("returns London's small map for an unknown city", () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Plain objects inherit `toString`, so a lookup that didn't check for own keys would return a
  // function here instead of falling back.
  expect(getCityConfig('toString')).toBe(cityConfigs['london-abridged'])
  expect(warn.mock.calls).toEqual([['City config not found for: toString, falling back to london-abridged']])
  warn.mockRestore()
})

it('has a placeholder for the generated city until a seed is chosen', () => {
  const city = getCityConfig('procedural')
  expect(city.osm.tileBounds).toEqual({ minX: 2000, maxX: 2005, minY: 5680, maxY: 5685 })
  expect(city.world.bounds.max_x).toBeCloseTo(9778.66, 2)
  expect(city.globe.lat).toBeCloseTo(48.1734, 4)
  expect(city.globe.lon).toBeCloseTo(-135.9778, 4)
})

it('replaces the generated city with the next one', () => {
  // This seed is above the signed 32-bit range. It has to be stored unchanged, while a bitwise
  // conversion would make it negative.
  const first = setProceduralCityConfig(2 ** 31 + 5, 1, 1)
  const second = setProceduralCityConfig(7, 22, 3)
  expect(cityConfigs.procedural).toBe(second)
  expect(first.procedural).toEqual({ seed: 2 ** 31 + 5, tilesX: 1, tilesY: 1 })
  expect(first.globe.lat).toBeCloseTo(48.21, 4)
  expect(first.globe.lon).toBeCloseTo(-136.0327, 4)
  // Assigning to an existing key keeps its position, so the generated city stays last after being
  // replaced.
  expect(getCityIds().at(-1)).toBe('procedural')
})

it("keeps Amsterdam's look apart from the generated city's, which began as a copy", () => {
  const amsterdam = cityConfigs.amsterdam.visuals
  const before = structuredClone(amsterdam)
  const { visuals } = setProceduralCityConfig(1, 2, 2)
  expect(visuals.ambient).toEqual({ type: 'mist', density: 0.3 })
  expect(visuals.water).toMatchObject({ fresnelPower: 5, waves: true, waveMinArea: 1_200_000 })
  // The generated look sets its own film grain of 0.05, so this equality holds only as long as
  // Amsterdam's is 0.05 too.
  expect(visuals.postProcessing).toEqual({ ...before.postProcessing, sunRaysWarmth: rgb(1, 0.95, 0.9) })

  // The writes go to three depths. The one to `sunDirection` would reach Amsterdam if only the
  // outer objects had been copied.
  visuals.road.lightSpacing = 1
  visuals.postProcessing.sunDirection.x = 9
  visuals.ambient = undefined
  expect(amsterdam).toEqual(before)
})
