import { readStoredRecord } from '../storage'
import { type DeviceTier, getPerformanceTier, isMobile } from './DevicePerformance'
import { detectSteamDeck } from './platform'

/** Quality of the graphics. "minimal" exists on phones only. */
export type GraphicsQuality = 'minimal' | DeviceTier

/** Key of the graphics settings in the local storage. This file reads them before the game has loaded its settings. */
export const GRAPHICS_SETTINGS_KEY = 'dunmerrow_graphics_settings'

/** Resolution of the picture for each quality, relative to the screen's along each edge. */
const PIXEL_SCALES: Record<GraphicsQuality, number> = { minimal: 0.375, low: 0.5, medium: 0.75, high: 1 }

/** The quality that the player chose. Null if none was, or if the phone's performance class has changed since. */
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
