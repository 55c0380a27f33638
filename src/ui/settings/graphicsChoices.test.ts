/*
 * Checks how a quality level is derived from single settings, and when a phone stops adapting, on
 * a simulated device.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { defaultGraphicsSettings } from '@/state/graphicsSettings'
import { changed, choiceOfQuality, qualityOf } from './graphicsChoices'

/**
 * Vitest lifts `vi.mock` above the imports, so the object that its factory uses must be lifted
 * too. The mocked functions read it at each call, which lets a test switch devices.
 */
const device = vi.hoisted(() => ({ isPhone: false, tier: 'high' }))
vi.mock('@/core/device/DevicePerformance', () => ({
  isMobile: () => device.isPhone,
  getPerformanceTier: () => device.tier,
}))

beforeEach(() => void Object.assign(device, { isPhone: false, tier: 'high' }))

it('derives the quality from the settings that belong to it', () => {
  const high = { ...defaultGraphicsSettings(), ...choiceOfQuality('high') }
  expect(qualityOf(high)).toBe('high')
  const own = changed(high, { nebulaEnabled: false })
  expect(qualityOf(own)).toBe('custom')
  expect(qualityOf(changed(own, { nebulaEnabled: true }))).toBe('high')
  expect(qualityOf(changed(high, { streetLabelsEnabled: false }))).toBe('high')
})

it('lets a phone adapt its graphics until the player changes them', () => {
  Object.assign(device, { isPhone: true, tier: 'medium' })
  const auto = changed(defaultGraphicsSettings(), choiceOfQuality('auto'))
  expect(qualityOf(auto)).toBe('auto')
  // The level above 0 takes `graphicsQuality` out of the comparison, so 'low' on a medium device
  // still counts as adapted.
  const stepped = { ...auto, graphicsQuality: 'low' as const, autoAdaptGraphicsLevel: 1 }
  expect(qualityOf(changed(stepped, { streetLabelsEnabled: false }))).toBe('auto')
  expect(changed(stepped, { dofEnabled: true })).toMatchObject({
    autoAdaptGraphicsEnabled: false,
    autoAdaptGraphicsLevel: 0,
  })
  expect(qualityOf(changed(auto, choiceOfQuality('low')))).toBe('low')
})
