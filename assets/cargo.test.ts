import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { gatherCargo, hashFolders } from './cargo'
import type { AssetTree } from './tree'

beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())
afterEach(() => vi.unstubAllEnvs())

/** An asset tree that holds the files it was asked to make, and a few others. */
function fakeTree() {
  const files = new Map([['audio/coo.mp3', '']])
  const makeAll = async ({ others }: { others: string[] }) => {
    // Paris was made earlier.
    for (const path of [...others, 'tiles/paris/optimized/14_8296_5636.glb']) files.set(path, '')
    return 0
  }
  return { makeAll, list: async () => files } as unknown as AssetTree
}

const london = 'tiles/london-final/optimized/14_8186_5448.glb'
const paris = 'tiles/paris/optimized/14_8296_5636.glb'
const tokyo = 'tiles/tokyo-final/optimized/14_14552_6451.glb'
const mapOfTokyo = 'maps/tokyo-final/14_14552_6451.webp'
const menu = 'tiles/nyc-final/optimized/14_4825_6157.glb'
const posters = ['tiles/nyc/optimized/14_4825_6157.glb', 'tiles/nyc-final/optimized/14_8185_5447_trees.json']

test.each<[setting: string, cities: string, isForPhones: boolean, there: string[], notThere: string[]]>([
  ['CITIES', '', false, [london, paris, tokyo, mapOfTokyo, menu, ...posters], []],
  ['CITIES', 'paris, tokyo', false, [paris, tokyo, mapOfTokyo, menu, ...posters], [london]],
  ['APP_CITIES', 'london', true, [london, mapOfTokyo], [paris, tokyo, menu, ...posters]],
  ['APP_CITIES', '', true, [mapOfTokyo], [london, paris, tokyo, menu, ...posters]],
])('%s="%s": what a build carries', async (setting, cities, isForPhones, there, notThere) => {
  vi.stubEnv(setting, cities)
  const { files } = await gatherCargo(fakeTree(), isForPhones)
  expect(files.has('audio/coo.mp3')).toBe(true)
  expect(there.filter((path) => !files.has(path))).toEqual([])
  expect(notThere.filter((path) => files.has(path))).toEqual([])
})

test('a city that does not exist ends the build', async () => {
  vi.stubEnv('CITIES', 'paris,rome')
  await expect(gatherCargo(fakeTree(), false)).rejects.toThrow('rome')
})

test('only the folders that have changed get a new hash', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'cargo-'))
  const paths = [
    'tiles/paris/1.glb',
    'tiles/tokyo-final/1.glb',
    'maps/paris/1.webp',
    'images/a.png',
    'images/sky/b.png',
  ]
  const files = new Map(paths.map((path, i) => [path, join(folder, String(i))]))
  for (const file of files.values()) await writeFile(file, 'old')
  const before = await hashFolders(files)
  expect(Object.keys(before).sort()).toEqual(['images', 'maps/paris', 'tiles/paris', 'tiles/tokyo-final'])
  for (const path of ['tiles/paris/1.glb', 'images/sky/b.png']) await writeFile(files.get(path) ?? '', 'new')
  const after = await hashFolders(files)
  expect(Object.keys(before).filter((name) => before[name] !== after[name])).toEqual(['images', 'tiles/paris'])
  await rm(folder, { recursive: true })
})
