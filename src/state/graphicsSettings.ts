import type { CityId } from '@/core/cities/types'
import { type DeviceTier, getPerformanceTier, isMobile } from '@/core/device/DevicePerformance'
import { GRAPHICS_SETTINGS_KEY, type GraphicsQuality } from '@/core/device/graphicsQuality'
import { detectSteamDeck } from '@/core/device/platform'
import { GameConstants } from '@/core/GameConstants'
import { readStoredRecord, storeValue } from '@/core/storage'
import { phoneBridge } from '@/host/phoneBridge'

/** How the game is drawn and shown. Screens and the game read this record and write it whole. */
export interface GraphicsSettings extends GraphicsPreset {
  /** As last shown; `windowBloomEnabledForCity` decides. */
  windowBloomEnabled: boolean
  windowBloomCityOverrides: Partial<Record<CityId, boolean>>
  streetLabelsEnabled: boolean
  starsEnabled: boolean
  /** The HUD hides while the player does nothing. */
  hideUIWhenInactive: boolean
  /** 0 to 100: how often a pigeon's reply is a clue. */
  clueDropPercent: number
  /** Phones lower the quality by themselves when frames are slow. */
  autoAdaptGraphicsEnabled: boolean
  /** How many steps they have taken. */
  autoAdaptGraphicsLevel: number
  /** The device that the record was written on. */
  mobilePerformanceTier: DeviceTier
  steamDeck: boolean
  alwaysOnTopEnabled: boolean
  /** Phones only; absent means any. */
  orientationLock?: 'any' | 'landscape' | 'portrait'
}

/** What a choice of quality sets. */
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

/** The preset of that name for this device; nothing for "minimal" and "custom". */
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

/** On the Deck's small screen these are better spent on frames. */
const STEAM_DECK = { aoQuality: 'medium', pedestriansEnabled: false, graphicsQuality: 'medium' } as const

/** For this device. */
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

/** What the player has stored, over the defaults. A record from another device is fitted to this one, once. */
export function loadGraphicsSettings(): GraphicsSettings {
  const defaults = defaultGraphicsSettings()
  const stored = readStoredRecord<GraphicsSettings & { autoAdaptGraphicsApplied: boolean }>(
    GRAPHICS_SETTINGS_KEY,
    'Failed to load graphics settings:',
  )
  if (!stored) return defaults
  const settings = { ...defaults, ...stored }
  // Older versions took all steps at once.
  const level = stored.autoAdaptGraphicsLevel ?? (stored.autoAdaptGraphicsApplied === true ? 3 : 0)
  settings.autoAdaptGraphicsLevel = Math.max(0, Number(level)) || 0
  const fitting = fitToDevice(stored, settings, defaults)
  if (!fitting) return settings
  const fitted = { ...settings, ...fitting }
  saveGraphicsSettings(fitted)
  return fitted
}

/** What a record must change on this device; nothing when it was written here. */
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

/** The player's choice for that city, else the city's own; never on phones. */
export function windowBloomEnabledForCity(
  { windowBloomCityOverrides }: Pick<GraphicsSettings, 'windowBloomCityOverrides'>,
  city: CityId,
  cityDefault = false,
): boolean {
  return !isMobile() && (windowBloomCityOverrides[city] ?? cityDefault)
}
