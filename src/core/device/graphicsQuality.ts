import { readStoredRecord } from '../storage'
import { type DeviceTier, getPerformanceTier, isMobile } from './DevicePerformance'
import { detectSteamDeck } from './platform'

/** "minimal" exists on phones only. */
export type GraphicsQuality = 'minimal' | DeviceTier

/** Where the graphics settings are kept. They are read here before the game has loaded them. */
export const GRAPHICS_SETTINGS_KEY = 'dunmerrow_graphics_settings'

/** Drawn pixels to those of the screen, along one edge. */
const PIXEL_SCALES: Record<GraphicsQuality, number> = { minimal: 0.375, low: 0.5, medium: 0.75, high: 1 }

/** What the player chose; nothing when a phone has been rated differently since. */
function storedQuality(): GraphicsQuality | null {
  const { graphicsQuality: quality, mobilePerformanceTier: ratedAs } =
    readStoredRecord<{ graphicsQuality: GraphicsQuality; mobilePerformanceTier: DeviceTier }>(GRAPHICS_SETTINGS_KEY) ??
    {}
  if (!quality || !Object.hasOwn(PIXEL_SCALES, quality)) return null
  return isMobile() && ratedAs !== getPerformanceTier() ? null : quality
}

export function getInitialGraphicsQuality(): DeviceTier {
  const stored = storedQuality()
  return stored === 'minimal' ? 'low' : (stored ?? getPerformanceTier())
}

/** Upper limit for a renderer's pixel ratio; take the smaller of it and the screen's own. */
export function getMaxPixelRatio(): number {
  const onPhone = isMobile()
  const own = globalThis.devicePixelRatio || 1
  const ratioFor = (quality: GraphicsQuality) =>
    onPhone ? Math.max(0.75, own * PIXEL_SCALES[quality]) : Math.max(1, Math.min(own, 2) * PIXEL_SCALES[quality])

  if (detectSteamDeck()) return ratioFor('high')
  const stored = storedQuality()
  if (stored && (onPhone || stored !== 'minimal')) return ratioFor(stored)
  const tier = getPerformanceTier()
  return tier === 'medium' ? Math.max(2, ratioFor('medium')) : ratioFor(tier)
}
