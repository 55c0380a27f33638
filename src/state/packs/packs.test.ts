import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import type { PhoneBridge } from '@/host/phoneBridge'
import { type GameStore, useGameStore } from '../store'
import { MobileAssetManager } from './MobileAssetManager'
import { formatSize, getCitySize, type PackManifest, readManifest } from './manifest'
import { takeTurns } from './PackDownload'

const KB = 2 ** 10
const paris = (version: string, sizes: Record<string, number>): PackManifest => ({
  version,
  files: Object.entries(sizes).map(([path, size]) => ({ path, size })),
})
const first = paris('v1', { 'tiles/optimized/a.glb': 2000 * KB, 'tiles/optimized/b.glb': 80 * KB, 'streets/a.json': 5 })
const second = paris('v2', { 'tiles/optimized/a.glb': 2000 * KB, 'streets/a.json': 6, 'places/a.json': 5 })

/** Manifest of the content server. */
let server: PackManifest
/** Result of each download: the number of bytes that arrive, or an error. */
let download: (path: string, size: number) => Promise<number>
/** The phone's files by path, with their size or text. */
let disk: Map<string, number | string>
let store: GameStore
let manager: MobileAssetManager
let freeBytes: number
const fetched: string[] = []
vi.spyOn(console, 'warn').mockImplementation(() => {})

const absent = (path: string) => Promise.reject(new Error(`${path} does not exist`))
const below = (path: string) => [...disk.keys()].filter((file) => file === path || file.startsWith(`${path}/`))

const files: PhoneBridge['files'] = {
  async size(path) {
    const entry = disk.get(path)
    if (entry === undefined && !below(path).length) return absent(path)
    return typeof entry === 'number' ? entry : (entry?.length ?? 0)
  },
  async readText(path) {
    const text = disk.get(path)
    return typeof text === 'string' ? text : absent(path)
  },
  async writeText(path, text) {
    disk.set(path, text)
  },
  deleteFile: async (path) => (disk.delete(path) ? undefined : absent(path)),
  makeFolder: async () => {},
  async deleteFolder(path) {
    if (!below(path).length) return absent(path)
    for (const file of below(path)) disk.delete(file)
  },
  async renameFolder(from, to) {
    if (below(to).length) throw new Error(`${to} exists`)
    for (const file of below(from)) {
      disk.set(file.replace(from, to), disk.get(file) ?? 0)
      disk.delete(file)
    }
  },
  address: async (path) => `phone:/${path}`,
  async download({ url }, path) {
    const name = new URL(url, 'https://packs').pathname.split('/paris/')[1]
    fetched.push(name)
    disk.set(path, await download(path, server.files.find((file) => file.path === name)?.size ?? 0))
  },
}

/** Stands in for Android's own downloader: loads files through `files.download` and reports the result. */
function createDownloader(): PhoneBridge['downloader'] {
  let handlers: Parameters<PhoneBridge['downloader']['listen']>[0] | undefined
  return {
    async start(id, url, path) {
      handlers?.progress(id, 50)
      files.download({ url, readTimeout: 0 }, path).then(
        () => handlers?.completed(id),
        (error) => handlers?.failed(id, String(error)),
      )
    },
    stop: async () => {},
    async listen(all) {
      handlers = all
      return { remove: async () => {} }
    },
  }
}

async function openApp(platform: 'ios' | 'android' = 'android') {
  setActivePinia(createPinia())
  store = useGameStore()
  manager = new MobileAssetManager()
  await manager.initialize(store, { platform, files, downloader: createDownloader() } as unknown as PhoneBridge)
}

beforeEach(async () => {
  disk = new Map()
  server = first
  download = async (_, size) => size
  freeBytes = 0 // the free space is unknown
  fetched.length = 0
  vi.stubGlobal('fetch', async () => Response.json(server))
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ quota: freeBytes, usage: 0 }) } })
  await openApp()
})
afterEach(() => {
  cityManager._mobileAssetResolver = null
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const state = () => [store.cityInstallState.paris, store.cityDownloadProgress.paris]
const tiles = () => cityManager.getAssetPathForCity('paris', 'tiles')
/** Version of the city that would be played. */
const version = () => JSON.parse(String(disk.get('dunmerrow_cities/paris/.complete') ?? '{}')).version
const breakAt = (name: string) => {
  download = async (path, size) => (path.endsWith(name) ? Promise.reject(new Error('connection lost')) : size)
}
const mend = () => {
  fetched.length = 0
  download = async (_, size) => size
}

test.each(['ios', 'android'] as const)(
  'on %s a city is downloaded, and found again at the next start',
  async (platform) => {
    await openApp(platform)
    expect([state(), tiles()]).toEqual([['not_installed', 0], './tiles/paris/'])
    await manager.downloadCity('paris')
    expect([state(), tiles()]).toEqual([['installed', 1], 'phone:/dunmerrow_cities/paris/tiles/'])
    expect(cityManager.getAssetPathForCity('paris', 'maps')).toBe('./maps/paris/')

    vi.stubGlobal('fetch', () => Promise.reject(new Error('no network')))
    await openApp(platform)
    expect(state()).toEqual(['installed', 1])
    await manager.deleteCity('paris')
    expect([state(), disk.size, tiles()]).toEqual([['not_installed', 0], 0, './tiles/paris/'])
  },
)

test.each([
  ['ios', 'Failed to download streets/a.json after 3 attempts'],
  ['android', '1 files failed to download for paris'],
] as const)('on %s a download continues where a lost connection has ended it', async (platform, message) => {
  await openApp(platform)
  breakAt('streets/a.json')
  await expect(manager.downloadCity('paris')).rejects.toThrow(message)
  expect([state(), fetched.filter((name) => name === 'streets/a.json')]).toEqual([
    ['not_installed', 0],
    Array(3).fill('streets/a.json'),
  ])
  mend()
  await openApp(platform)
  expect(state()).toEqual(['not_installed', 0])
  await manager.downloadCity('paris')
  expect([state(), fetched]).toEqual([['installed', 1], ['streets/a.json']])
})

test.each(['ios', 'android'] as const)('on %s a file that is too short never counts as complete', async (platform) => {
  await openApp(platform)
  download = async (_, size) => size - 1
  await expect(manager.downloadCity('paris')).rejects.toThrow()
  expect(state()).toEqual(['not_installed', 0])
  expect([...disk.values()].filter((entry) => typeof entry === 'number')).toEqual([])
})

test('downloaded files are kept when the player cancels', async () => {
  download = async (path, size) => {
    if (path.endsWith('b.glb')) manager.cancelDownload('paris')
    return size
  }
  await manager.downloadCity('paris')
  expect(state()).toEqual(['not_installed', 0])
  const come = [...fetched]
  mend()
  const shares: unknown[] = []
  store.$onAction(({ name, args }) => name === 'setCityDownloadProgress' && shares.push(Object.values(args[0])[1]))
  await manager.downloadCity('paris')
  expect([...come, ...fetched].sort()).toEqual(first.files.map(({ path }) => path).sort())
  expect(shares[1]).toBeGreaterThan(0) // the progress continues from the first download
})

test('a download can be cancelled while its manifest is loading', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  const end = manager.downloadCity('paris')
  await vi.waitFor(() => expect(state()[0]).toBe('downloading'))
  manager.cancelDownload('paris')
  await end
  expect(state()).toEqual(['not_installed', 0])
})

test('half of the files hold about half of the bytes, however many small ones there are', async () => {
  const sizes = [...Array(10).fill(100), ...Array(50).fill(1)]
  const order: number[] = []
  await takeTurns(
    sizes.map((size) => ({ path: 'tiles/a', size })),
    1,
    async ({ size }) => order.push(size) > 0,
  )
  const half = order.slice(0, order.length / 2).filter((size) => size === 100)
  expect([order.length, half.length]).toEqual([60, 5])
})

test('two versions of a city are never mixed', async () => {
  breakAt('streets/a.json')
  await expect(manager.downloadCity('paris')).rejects.toThrow()
  server = second
  mend()
  await manager.downloadCity('paris')
  expect([fetched.length, version(), disk.has('dunmerrow_cities/paris/tiles/optimized/b.glb')]).toEqual([
    3,
    'v2',
    false,
  ])
})

test('the old version of a city is kept until the new one is complete', async () => {
  await manager.downloadCity('paris')
  server = second
  expect(await manager.checkCityUpdate('paris', second)).toBe(true)
  expect([store.cityUpdateAvailable.paris, store.cityUpdateSize.paris]).toEqual([true, '2 MB'])
  breakAt('places/a.json')
  await expect(manager.updateCity('paris')).rejects.toThrow()
  expect([state(), version(), store.cityUpdateAvailable.paris]).toEqual([['installed', 1], 'v1', true])

  mend()
  await manager.updateCity('paris')
  expect([state(), version(), fetched]).toEqual([['installed', 1], 'v2', ['places/a.json']])
  expect([store.cityUpdateAvailable.paris, await manager.checkCityUpdate('paris', second)]).toEqual([false, false])
  expect(disk.has('dunmerrow_cities/paris/tiles/optimized/b.glb')).toBe(false)
})

test('an update that was interrupted by the end of the app is finished at the next start', async () => {
  await manager.downloadCity('paris')
  server = second
  const { renameFolder } = files
  files.renameFolder = () => new Promise(() => {}) // as if the app was closed
  void manager.updateCity('paris')
  await vi.waitFor(() => expect(version()).toBeUndefined())
  files.renameFolder = renameFolder
  await openApp()
  expect([state(), version()]).toEqual([['installed', 1], 'v2'])

  disk.delete('dunmerrow_cities/paris/.complete') // as if the app was closed before the marker was written
  await openApp()
  expect(state()).toEqual(['installed', 1])
})

test('without room for both versions the old one is deleted first, unless that would not be enough', async () => {
  await manager.downloadCity('paris')
  server = second
  freeBytes = 10 * KB
  breakAt('places/a.json')
  await expect(manager.updateCity('paris')).rejects.toThrow('1 files failed')
  expect(state()).toEqual(['not_installed', 0])
  mend()
  server = first
  freeBytes = 0
  await manager.downloadCity('paris')

  server = paris('v3', { 'tiles/optimized/a.glb': 5000 * KB })
  freeBytes = 10 * KB
  await expect(manager.updateCity('paris')).rejects.toThrow('Not enough storage. 5 MB required.')
  expect([state(), version()]).toEqual([['installed', 1], 'v1'])
})

test('an update that is cancelled in time deletes nothing', async () => {
  await manager.downloadCity('paris')
  server = second
  freeBytes = 10 * KB
  const end = manager.updateCity('paris')
  manager.cancelDownload('paris')
  await end
  expect([state(), version()]).toEqual([['installed', 1], 'v1'])
})

test('a file whose native download stalls is fetched directly', async () => {
  vi.useFakeTimers()
  const stopped: string[] = []
  const downloader = { ...createDownloader(), start: async () => {}, stop: async (id: string) => void stopped.push(id) }
  await manager.initialize(store, { platform: 'android', files, downloader } as unknown as PhoneBridge)
  const end = manager.downloadCity('paris')
  await vi.advanceTimersByTimeAsync(59_000)
  expect([state()[0], stopped]).toEqual(['downloading', []])
  await vi.advanceTimersByTimeAsync(2000)
  await end
  expect([state()[0], stopped]).toEqual(['installed', ['paris::tiles/optimized/a.glb']])
})

test('there is one operation at a time for each city', async () => {
  const end = manager.downloadCity('paris')
  await expect(manager.deleteCity('paris')).rejects.toThrow('An operation is already in progress for paris')
  await end
  await manager.deleteCity('paris')
  await expect(manager.downloadCity('procedural')).rejects.toThrow('Unknown city: procedural')
})

test('a city that was deleted only in part cannot be played', async () => {
  await manager.downloadCity('paris')
  const { deleteFolder } = files
  files.deleteFolder = async () => {
    throw new Error('busy')
  }
  await expect(manager.deleteCity('paris')).rejects.toThrow('busy')
  files.deleteFolder = deleteFolder
  expect(state()).toEqual(['not_installed', 0])
})

test.each([
  '../../app/index.html',
  'tiles/../../a',
  '/etc/passwd',
  'tiles\\..\\a',
  'C:/a',
  '.complete',
  'manifest.json',
  'tiles/.hidden',
  'tiles/a?b=c',
  '',
])('a manifest with the path "%s" is refused', (path) => {
  expect(() => readManifest({ version: 'v1', files: [{ path, size: 1 }] })).toThrow()
})

test('a manifest needs files with valid sizes, which add up to the size of the city', () => {
  for (const size of [-1, 1.5, '5', undefined]) {
    expect(() => readManifest({ version: 'v1', files: [{ path: 'a/b', size }] })).toThrow()
  }
  expect(() => readManifest({ version: 'v1', files: [] })).toThrow()
  expect([getCitySize(), getCitySize(first)]).toEqual([0, 2080 * KB + 5])
  expect([2 ** 19 - 1, 2 ** 19, 2 ** 30 - 1, 1.5 * 2 ** 30].map(formatSize)).toEqual([
    '0 MB',
    '1 MB',
    '1024 MB',
    '1.5 GB',
  ])
})
