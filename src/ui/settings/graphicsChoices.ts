import { getPerformanceTier, isMobile } from '@/core/device/DevicePerformance'
import {
  GRAPHICS_PRESET_FIELDS,
  type GraphicsPreset,
  type GraphicsSettings,
  graphicsQualityPreset,
} from '@/state/graphicsSettings'

/** Quality levels that the player can choose. Only phones have "auto". */
export type Quality = 'auto' | 'low' | 'medium' | 'high'

export const qualities = (): Quality[] => (isMobile() ? ['auto', 'low', 'medium', 'high'] : ['low', 'medium', 'high'])

const matches = (settings: GraphicsSettings, level: string, fields: readonly (keyof GraphicsPreset)[]) => {
  const preset = graphicsQualityPreset(level)
  return preset !== undefined && fields.every((field) => preset[field] === settings[field])
}

/** Finds the quality level that the settings match, or else "custom". The level itself is not stored. */
export function qualityOf(settings: GraphicsSettings): Quality | 'custom' {
  if (isMobile() && settings.autoAdaptGraphicsEnabled) return 'auto'
  const levels = ['high', 'medium', 'low'] as const
  return levels.find((level) => matches(settings, level, GRAPHICS_PRESET_FIELDS)) ?? 'custom'
}

export const choiceOfQuality = (quality: Quality): Partial<GraphicsSettings> => ({
  ...graphicsQualityPreset(quality === 'auto' ? getPerformanceTier() : quality),
  autoAdaptGraphicsEnabled: quality === 'auto',
  autoAdaptGraphicsLevel: 0,
})

/**
 * Applies a change to the settings. A phone stops adapting by itself once the player wants something else than it
 * would.
 */
export function changed(stored: GraphicsSettings, change: Partial<GraphicsSettings>): GraphicsSettings {
  const settings = { ...stored, ...change }
  if (!isMobile() || !settings.autoAdaptGraphicsEnabled) return settings
  const hasStepped = settings.autoAdaptGraphicsLevel > 0 // the phone itself has lowered `graphicsQuality`
  const fields = GRAPHICS_PRESET_FIELDS.filter((field) => !hasStepped || field !== 'graphicsQuality')
  const isAsAdapted = matches(settings, getPerformanceTier(), fields)
  return isAsAdapted ? settings : { ...settings, autoAdaptGraphicsEnabled: false, autoAdaptGraphicsLevel: 0 }
}
