/*
 * Sets up whole generated cities and checks what the rest of the game then sees: the city's
 * record, its statues, its files and the hooked `fetch`. The plan lives in a module variable that
 * each setup replaces, so a test works on the city it set up last.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getCityConfig } from '@/core/cities'
import { latLonToWorld } from '@/core/tileMaths'
import { getDateLandmarkPosition, loadDateLandmarkPositions } from '@/i18n/dateLandmarks'
import { getProceduralPlan } from './registry'
import { setupProceduralCity } from './runtime'
import { serveProcFile } from './virtualFiles'

afterEach(() => void vi.unstubAllGlobals())

// Has to run before the other tests: a setup leaves its plan in the registry, and nothing here
// takes it out again.
test('no file is found before a generated city has been set up', async () => {
  expect((await serveProcFile('streets/14_2000_5680.json')).status).toBe(404)
})

test('a city gets its size from its seed, or from a saved game that knows it', () => {
  expect(setupProceduralCity(1)).toEqual({ seed: 1, tilesX: 2, tilesY: 2 })
  // A width of 0 counts as unknown, and then the height of 4 is ignored too: the seed decides
  // both.
  expect(setupProceduralCity(1, 0, 4)).toEqual({ seed: 1, tilesX: 2, tilesY: 2 })
  expect(setupProceduralCity(1, 3, 4)).toEqual({ seed: 1, tilesX: 3, tilesY: 4 })
  expect(getCityConfig('procedural').procedural).toEqual({ seed: 1, tilesX: 3, tilesY: 4 })
})

test('the great statue has one place in the plan, the static models and the date landmarks', async () => {
  setupProceduralCity(0)
  const config = getCityConfig('procedural')
  expect(config.landmarks).toEqual({ 'custom/The Pigeon': 'The Pigeon' })
  const [pigeon, ...others] = config.staticModels ?? []
  expect(pigeon).toMatchObject({ name: 'The Pigeon', osmRef: 'custom/The Pigeon', brilliantGold: true })
  expect(others.map(({ name }) => name)).toEqual(others.map((_, i) => `Pigeon Statue ${i + 1}`))

  await loadDateLandmarkPositions('procedural')
  const [lat, lon, x, y] = getDateLandmarkPosition('custom/The Pigeon') ?? []
  expect([lat, lon]).toEqual([pigeon.lat, pigeon.lon])
  expect([x, y]).toEqual([2003, 5684])
  const plan = getProceduralPlan()
  const site = plan?.getStatueSite()
  if (!plan || !site) throw new Error('seed 0 has a statue')
  // Goes back from degrees to the plan's metres, so a centimetre is allowed for rounding.
  const place = latLonToWorld(plan.ground.frame, pigeon)
  expect(Math.hypot(place.x - site.x, place.z - site.z)).toBeLessThan(0.01)
})

test.each([
  ['streets/14_2000_5680.json', 200],
  ['streets/15_2000_5680.json', 200],
  ['streets/14_1999_5680.json', 200], // a tile outside the city has no streets
  ['streets/14_2000_5680.json?v=2', 404],
  ['tiles/optimized/14_2001_5681_trees.json', 200],
  ['tiles/optimized/14_2001_5681_rooftops.json', 200],
  ['tiles/optimized/14_2001_5681.glb', 404],
  ['maps/14_2001_5681.webp', 404],
])('%s is answered with %i', async (path, status) => {
  // Seed 1 gives two by two tiles, columns 2000 and 2001 and rows 5680 and 5681. Column 1999 is
  // thus just outside: it is answered with an empty list, not with 404.
  setupProceduralCity(1)
  const answer = await serveProcFile(path)
  expect(answer.status).toBe(status)
  if (status === 200) expect((await answer.json()).length > 0).toBe(!path.includes('1999'))
  else expect(await answer.text()).toBe('')
})

test('fetch reads files of a generated city from the newest plan, and all others as before', async () => {
  const elsewhere = vi.fn(async () => new Response('from a server'))
  const page = { fetch: elsewhere as typeof fetch }
  vi.stubGlobal('window', page)
  setupProceduralCity(1)
  const hooked = page.fetch
  // This tile is outside the first city, which ends at column 2001, but is the last corner of the
  // four by four city set up next. Streets in the answer show that the plan is looked up after the
  // request was made.
  const late = page.fetch('https://pigeon.example/game/__proc__/streets/14_2003_5683.json')
  setupProceduralCity(1, 4, 4)
  // A second setup must not wrap the hook in another one.
  expect(page.fetch).toBe(hooked)
  expect((await (await late).json()).length).toBeGreaterThan(0)
  expect(elsewhere).not.toHaveBeenCalled()
  expect(await (await page.fetch('tiles/a.json')).text()).toBe('from a server')
})
