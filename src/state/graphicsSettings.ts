import type { CityId } from '@/core/cities/types'
import { type DeviceTier, getPerformanceTier, isMobile } from '@/core/device/DevicePerformance'
import { GRAPHICS_SETTINGS_KEY, type GraphicsQuality } from '@/core/device/graphicsQuality'
import { detectSteamDeck } from '@/core/device/platform'
import { GameConstants } from '@/core/GameConstants'
import { readStoredRecord, storeValue } from '@/core/storage'
import { phoneBridge } from '@/host/phoneBridge'

/** Settings of how the game is drawn and shown. They are always stored as a whole. */
export interface GraphicsSettings extends GraphicsPreset {
  /** Glow of windows as last shown in the settings. `windowBloomEnabledForCity` says whether it is drawn. */
  windowBloomEnabled: boolean
  windowBloomCityOverrides: Partial<Record<CityId, boolean>>
  streetLabelsEnabled: boolean
  starsEnabled: boolean
  /** Hides the HUD while the player is idle. */
  hideUIWhenInactive: boolean
  /** Probability that a pigeon's reply is a clue, 0 to 100. */
  clueDropPercent: number
  /** Lets phones lower the quality automatically when frames are slow. */
  autoAdaptGraphicsEnabled: boolean
  /** By how many steps the quality has been lowered automatically. */
  autoAdaptGraphicsLevel: number
  /** Performance of the device that wrote the record. */
  mobilePerformanceTier: DeviceTier
  /** The record was written on a Steam Deck. */
  steamDeck: boolean
  alwaysOnTopEnabled: boolean
  /** Orientation in which a phone's screen is held; absent means any. */
  orientationLock?: 'any' | 'landscape' | 'portrait'
}

/** Settings that a choice of quality changes. */
export interface GraphicsPreset {
  ssaoEnabled: boolean
  aoQuality: DeviceTier
  dofEnabled: boolean
  groundShadowsEnabled: boolean
  nebulaEnabled: boolean
  screenDistortionEnabled: boolean
  pedestriansEnabled: boolean
  chimneySmokeEnabled: boolean
  graphicsQuality: GraphicsQuality
}

const PRESETS: Record<DeviceTier, GraphicsPreset> = {
  high: {
    ssaoEnabled: true,
    aoQuality: 'high',
    dofEnabled: false,
    groundShadowsEnabled: true,
    nebulaEnabled: true,
    screenDistortionEnabled: true,
    pedestriansEnabled: true,
    chimneySmokeEnabled: true,
    graphicsQuality: 'high',
  },
  medium: {
    ssaoEnabled: true,
    aoQuality: 'medium',
    dofEnabled: false,
    groundShadowsEnabled: true,
    nebulaEnabled: false,
    screenDistortionEnabled: false,
    pedestriansEnabled: false,
    chimneySmokeEnabled: false,
    graphicsQuality: 'medium',
  },
  low: {
    ssaoEnabled: true,
    aoQuality: 'low',
    dofEnabled: false,
    groundShadowsEnabled: false,
    nebulaEnabled: false,
    screenDistortionEnabled: false,
    pedestriansEnabled: false,
    chimneySmokeEnabled: false,
    graphicsQuality: 'low',
  },
}

export const GRAPHICS_PRESET_FIELDS = Object.keys(PRESETS.high) as (keyof GraphicsPreset)[]

const PHONE_AO: Record<DeviceTier, DeviceTier> = { high: 'medium', medium: 'low', low: 'low' }

const isAndroid = () => phoneBridge()?.platform === 'android'

/** Preset of a quality for this device; undefined for "minimal" and "custom". */
export function graphicsQualityPreset(level: string): GraphicsPreset | undefined {
  if (!Object.hasOwn(PRESETS, level)) return undefined
  const preset = { ...PRESETS[level as DeviceTier] }
  if (!isMobile()) return preset
  return {
    ...preset,
    aoQuality: PHONE_AO[preset.aoQuality],
    groundShadowsEnabled: preset.groundShadowsEnabled && !isAndroid(),
    pedestriansEnabled: false,
    chimneySmokeEnabled: false,
  }
}

/** Lower defaults for the Steam Deck, whose small screen gains more from a higher frame rate. */
const STEAM_DECK = { aoQuality: 'medium', pedestriansEnabled: false, graphicsQuality: 'medium' } as const

/** Default settings for this device. */
export function defaultGraphicsSettings(): GraphicsSettings {
  const tier = getPerformanceTier()
  const onDeck = !isMobile() && detectSteamDeck()
  return {
    ...(graphicsQualityPreset(tier) as GraphicsPreset),
    ...(onDeck && STEAM_DECK),
    windowBloomEnabled: false,
    windowBloomCityOverrides: {},
    streetLabelsEnabled: true,
    starsEnabled: false,
    hideUIWhenInactive: true,
    clueDropPercent: Math.round(100 * GameConstants.PIGEON.CLUE_PROBABILITY),
    autoAdaptGraphicsEnabled: isMobile(),
    autoAdaptGraphicsLevel: 0,
    mobilePerformanceTier: tier,
    steamDeck: onDeck,
    alwaysOnTopEnabled: false,
  }
}

/** The stored settings, completed by defaults. A record from another device is adapted to this one, once. */
export function loadGraphicsSettings(): GraphicsSettings {
  const defaults = defaultGraphicsSettings()
  const stored = readStoredRecord<GraphicsSettings & { autoAdaptGraphicsApplied: boolean }>(
    GRAPHICS_SETTINGS_KEY,
    'Failed to load graphics settings:',
  )
  if (!stored) return defaults
  const settings = { ...defaults, ...stored }
  // Older versions lowered the quality by all three steps at once.
  const level = stored.autoAdaptGraphicsLevel ?? (stored.autoAdaptGraphicsApplied === true ? 3 : 0)
  settings.autoAdaptGraphicsLevel = Math.max(0, Number(level)) || 0
  const fitting = fitToDevice(stored, settings, defaults)
  if (!fitting) return settings
  const fitted = { ...settings, ...fitting }
  saveGraphicsSettings(fitted)
  return fitted
}

/** Changes that adapt a record from another device to this one; null if it was written here. */
function fitToDevice(
  stored: Partial<GraphicsSettings>,
  { graphicsQuality }: GraphicsSettings,
  defaults: GraphicsSettings,
): Partial<GraphicsSettings> | null {
  const { aoQuality, nebulaEnabled, screenDistortionEnabled, pedestriansEnabled } = defaults
  const affordable = graphicsQuality === 'high' ? defaults.graphicsQuality : graphicsQuality
  if (isMobile()) {
    const tier = defaults.mobilePerformanceTier
    if (stored.mobilePerformanceTier === tier) return null
    const fitted = { mobilePerformanceTier: tier, autoAdaptGraphicsLevel: 0 }
    if (tier === 'high') return fitted
    const quality = tier === 'low' ? 'low' : affordable
    return { ...fitted, aoQuality, nebulaEnabled, screenDistortionEnabled, graphicsQuality: quality }
  }
  if (!defaults.steamDeck || stored.steamDeck) return null
  return { steamDeck: true, aoQuality, pedestriansEnabled, graphicsQuality: affordable }
}

export function saveGraphicsSettings(settings: GraphicsSettings): void {
  storeValue(GRAPHICS_SETTINGS_KEY, JSON.stringify(settings), 'Failed to save graphics settings:')
}

/** Whether windows glow in a city: by the player's choice, else by the city's default, and never on phones. */
export function windowBloomEnabledForCity(
  { windowBloomCityOverrides }: Pick<GraphicsSettings, 'windowBloomCityOverrides'>,
  city: CityId,
  cityDefault = false,
): boolean {
  return !isMobile() && (windowBloomCityOverrides[city] ?? cityDefault)
}
