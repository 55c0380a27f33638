/*
 * Checks how place data becomes names on the map. Streets and areas are first turned into labels,
 * with duplicates merged and positions converted to map pixels. `pickVisibleLabels` then chooses
 * by zoom and free room. The helpers build input in tile units and replace text measuring with
 * plain arithmetic, so that expected positions and widths can be worked out by hand.
 */
import { expect, test, vi } from 'vitest'
import { tileNorth, tileWest } from '@/core/tileMaths'
import { loadStreets } from './labelFiles'
import { areaLabels, type MapLabel, type MapPlace, mergeStreets, streetLabels } from './mapLabels'
import { AREA_STYLE, innerBox, pickVisibleLabels, STREET_STYLE } from './pickLabels'

const frame = { zoom: 14, baseTileX: 8183, baseTileY: 5445, tileSize: 1523 }
/** Longitude and latitude of a point that is given in tiles from the city's corner. */
const at = (x: number, y: number): [number, number] => [tileWest(14, 8183 + x), tileNorth(14, 5445 + y)]

const street = (name: string, type: string, ...points: [number, number][]): MapPlace => ({
  name,
  type,
  center: points[0],
  coordinates: points,
})

test('a street has one name, on its most important and longest piece, turned along it and never upside down', () => {
  const west = street('High Street', 'primary', at(1, 1), at(0.5, 0.5), at(0, 1))
  // The tertiary piece has the most points, 4, but tier 1 beats tier 2 before points count. Among
  // the tier 1 pieces, `west` wins with 3 points against 2. Names are compared trimmed and in
  // lower case.
  const labels = streetLabels(frame, [
    street('High Street', 'tertiary', at(3, 3), at(2, 3), at(2, 2), at(1, 1)),
    street(' high street ', 'secondary', at(4, 4), at(5, 5)),
    west,
    street('Steep Hill', 'tertiary', at(2, 2), at(2.5, 1.5)),
    street('Back Lane', 'residential', at(1, 1), at(2, 2)),
    { name: 'Nowhere', type: 'primary', center: [Number.NaN, 0] },
    { type: 'primary', center: at(1, 1) },
  ])
  expect(labels.map(({ name, tier, score }) => [name, tier, score])).toEqual([
    ['High Street', 1, 3],
    ['Steep Hill', 2, 2],
  ])
  expect([labels[0].mapX, labels[0].mapY]).toEqual([expect.closeTo(64, 1), expect.closeTo(64, 1)])
  // `west` runs from x = 1 to x = 0, an angle of about half a turn, which is turned back to about
  // 0. Its middle point has no influence.
  expect(Math.abs(labels[0].angleRad)).toBeLessThan(0.01)
  expect(labels[1].angleRad).toBeCloseTo(-Math.PI / 4, 1)
  expect(mergeStreets([...streetLabels(frame, [west]), ...labels])).toEqual(labels) // the same, merged tile by tile
})

test('a file is read once, and tried again only after a failure', async () => {
  const answers = [new Response('', { status: 503 }), Response.json([street('Mall', 'primary', at(1, 1), at(2, 1))])]
  const fetch = vi.fn(async () => answers.shift())
  vi.stubGlobal('fetch', fetch)
  // The 503 answer yields an empty list that is not cached, so the second visit fetches again and
  // the third takes the cached list.
  const visits = [await loadStreets('14_1_2'), await loadStreets('14_1_2'), await loadStreets('14_1_2')]
  expect(visits.map((labels) => labels.length)).toEqual([0, 1, 1])
  expect(fetch).toHaveBeenCalledTimes(2)
  vi.unstubAllGlobals()
})

test('numbered blocks share one name, and only quarters are named on the map', () => {
  const quarter = { category: 'neighborhood', center: at(1, 1) }
  const labels = areaLabels(frame, [
    { ...quarter, name: 'Ginza 1-chome', score: 3 },
    { ...quarter, name: 'GINZA 2-chome', score: 8, center: at(2, 2) },
    { name: 'Soho', type: 'suburb', center: at(3, 3) },
    { name: 'Hyde Park', type: 'park', center: at(4, 4) },
  ])
  // Tier sorts before score: Soho has a score of just 1, but its tier 2 precedes the 3 that an
  // area without a known type gets.
  expect(labels.map(({ name, tier, mapX }) => [name, tier, Math.round(mapX)])).toEqual([
    ['Soho', 2, 192],
    ['GINZA', 3, 128],
  ])
})

const label = (name: string, mapX: number, tier = 1, angleRad = 0): MapLabel => ({
  name,
  mapX,
  mapY: 0,
  angleRad,
  tier,
  score: 1,
})
/** Measures text as if all letters were squares. */
const measure = (name: string, { fontSize }: typeof AREA_STYLE) => name.length * fontSize

test.each([
  [0.5, []],
  [1, ['borough 1', 'suburb 0.5']],
  [1.8, ['borough 1', 'suburb 1', 'quarter 1']],
])('at zoom %s the map names these areas with this opacity: %j', (zoom, expected) => {
  const labels = [label('borough', 0), label('suburb', 500, 2), label('quarter', 900, 3)]
  const picked = pickVisibleLabels(labels, AREA_STYLE, zoom, measure)
  expect(picked.map(({ label, alpha }) => `${label.name} ${Number(alpha.toFixed(2))}`)).toEqual(expected)
})

test('names do not overlap, except a street at the margin of an area', () => {
  const names = (labels: MapLabel[], taken = [] as Parameters<typeof innerBox>[0][]) =>
    pickVisibleLabels(labels, STREET_STYLE, 4, measure, taken).map(({ label }) => label.name)
  // Room that a name of four letters takes up along the street, in map pixels: 17.6. At that
  // distance two names just fit, while `late`, halfway between them, hits both.
  const width = 12 + 2 * 2.8
  expect(names([label('main', 0), label('side', width), label('late', width / 2)])).toEqual(['main', 'side'])
  expect(names([label('main', 0), label('side', width / 2, 1, Math.PI / 2)])).toEqual(['main'])

  const [soho] = pickVisibleLabels([label('soho', 0)], AREA_STYLE, 2, measure)
  const edge = soho.box.maxX + width / 2
  // A tenth of the area's width. A street may reach 0.9 of this into the area's box, but not 1.1,
  // because `innerBox` leaves the margin free.
  const share = 0.1 * (soho.box.maxX - soho.box.minX)
  expect(names([label('edge', edge - 0.9 * share)], [innerBox(soho.box)])).toEqual(['edge'])
  expect(names([label('edge', edge - 1.1 * share)], [innerBox(soho.box)])).toEqual([])
})
