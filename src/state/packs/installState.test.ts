import 'fake-indexeddb/auto'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test, vi } from 'vitest'
import { MAIN_CITIES } from '@/core/cityCatalogue'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
  vi.resetModules()
})

async function openStore(flavour: 'web' | 'mobile') {
  vi.stubEnv('VITE_BUILD_TYPE', flavour)
  setActivePinia(createPinia())
  return (await import('../store')).useGameStore()
}

test('every city on the list can be played, and generated ones as a reward', async () => {
  const store = await openStore('web')
  const reasons = () => (['tokyo', 'procedural', 'london-abridged'] as const).map(store.cityAccessReason)
  expect(reasons()).toEqual(['ok', 'locked', 'locked'])
  for (const cityKey of MAIN_CITIES) {
    expect(store.hasCompletedAllCities).toBe(false)
    store.setCityCompleted({ cityKey, playTime: 60, noClues: false, halfClues: false })
  }
  expect(store.hasCompletedAllCities).toBe(true)
  expect(reasons()).toEqual(['ok', 'ok', 'locked'])
})

test('on phones a city can be played only when it has been downloaded', async () => {
  vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } }) // the page runs on an iPhone
  const store = await openStore('mobile')
  store.setCityInstallState({ cityKey: 'paris', status: 'downloading' })
  expect([store.canAccessCity('london'), store.cityAccessReason('paris')]).toEqual([true, 'not_downloaded'])
  store.setCityInstallState({ cityKey: 'paris', status: 'installed' })
  expect(store.canAccessCity('paris')).toBe(true)
  store.setCityUpdateAvailable({ cityKey: 'paris', available: false, sizeLabel: '1.2 GB' })
  expect(store.cityUpdateSize).toEqual({ paris: null })
})
