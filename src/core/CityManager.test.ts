import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { CityManager } from './CityManager'
import { CoordUtils, latLonToWorld } from './tileMaths'

let manager: CityManager

beforeEach(() => {
  manager = new CityManager()
})

afterEach(() => vi.restoreAllMocks())

it('keeps the current city when asked for one that does not exist', () => {
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(manager.setCurrentCity('paris')).toBe(true)
  expect(manager.setCurrentCity('atlantis')).toBe(false)
  expect(manager.getCurrentCityName()).toBe('Paris')
  expect(warnings).toHaveBeenCalledExactlyOnceWith('City atlantis not found, keeping current city: paris')
})

it('reads a downloaded city from the phone, and its maps from the game', () => {
  manager.setCurrentCity('tokyo')
  manager._mobileAssetResolver = (city, kind) => (city === 'tokyo' && kind !== 'maps' ? `phone://tokyo/${kind}/` : null)
  expect(manager.getAssetPath('tiles', 'rooftops.json')).toBe('phone://tokyo/tiles/rooftops.json')
  expect(manager.getAssetPath('maps')).toBe(manager.getCurrentConfig().assets.maps)
  expect(manager.getAssetPathForCity('paris', 'streets')).toMatch(/^\.\/.*paris.*\/$/)
})

it('gives more clues in a city that has been explored, up to one reply in five', () => {
  expect(manager.getScaledClueProbability(0.02)).toBe(0.02)
  expect(manager.getScaledClueProbability(0.02, 1)).toBeCloseTo(0.03)
  expect(manager.getScaledClueProbability(0.15, 1)).toBe(0.2)
})

it('finds the tile on which a landmark stands', () => {
  manager.setCurrentCity('nyc')
  const frame = manager.getWorldFrame()
  const { x, z } = latLonToWorld(frame, { lat: 40.6892, lon: -74.0445 }) // Statue of Liberty
  expect(new CoordUtils(frame).tileKeyAt(x, z)).toBe('14_4822_6161')
})
