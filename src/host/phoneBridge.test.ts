/*
 * Runs phoneBridge against an imitated native side: a stubbed Capacitor global announces the
 * plugin methods and passes their calls to `native`, whose arguments the tests then compare. The
 * module is imported inside each test, since Capacitor takes up that global when it loads.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/** Answers the plugins' calls as the native side of the app would. */
const native = vi.fn(async (plugin: string, method: string, _options: object) =>
  plugin === 'Filesystem' && method === 'getUri' ? { uri: 'file:///storage/a.bin' } : { size: 12, data: 'text' },
)
const offered = {
  Filesystem: ['stat', 'getUri'],
  FileTransfer: ['downloadFile'],
  Haptics: ['impact'],
}

beforeEach(() => {
  vi.resetModules()
  vi.stubGlobal('Capacitor', {
    PluginHeaders: Object.entries(offered).map(([name, methods]) => ({
      name,
      methods: methods.map((method) => ({ name: method, rtype: 'promise' })),
    })),
    nativePromise: native,
    convertFileSrc: (address: string) => address.replace('file://', 'https://localhost/_files_'),
  })
})

afterEach(() => {
  vi.unstubAllGlobals()
  // Forgets the recorded calls but keeps the answers. Unstubbing matters too: a leftover
  // `androidBridge` would make the iOS case look like Android.
  native.mockClear()
})

// The Capacitor global alone doesn't make a phone; neither platform's bridge object is present
// here.
it('is null where there is no phone', async () => {
  const { phoneBridge } = await import('./phoneBridge')
  expect(phoneBridge()).toBeNull()
})

it.each([
  ['android', 'EXTERNAL', { androidBridge: {} }],
  ['ios', 'DATA', { webkit: { messageHandlers: { bridge: {} } } }],
])('keeps files on %s in the folder %s', async (platform, directory, page) => {
  for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value)
  const { phoneBridge } = await import('./phoneBridge')
  const phone = phoneBridge()
  expect(phone?.platform).toBe(platform)

  expect(await phone?.files.size('a.bin')).toBe(12)
  expect(native).toHaveBeenLastCalledWith('Filesystem', 'stat', { path: 'a.bin', directory })
  expect(await phone?.files.address('a.bin')).toBe('https://localhost/_files_/storage/a.bin')
  // The download needs a full address, so `getUri` is called first and its answer becomes the
  // `path` of `downloadFile`.
  await phone?.files.download({ url: 'https://example.org/a.bin', readTimeout: 60_000 }, 'a.bin')
  expect(native).toHaveBeenLastCalledWith('FileTransfer', 'downloadFile', {
    url: 'https://example.org/a.bin',
    readTimeout: 60_000,
    path: 'file:///storage/a.bin',
  })
  await phone?.heavyImpact()
  expect(native).toHaveBeenLastCalledWith('Haptics', 'impact', { style: 'HEAVY' })
})
