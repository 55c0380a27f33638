import { getPerformanceTier, isMobile } from '@/core/device/DevicePerformance'
import {
  GRAPHICS_PRESET_FIELDS,
  type GraphicsPreset,
  type GraphicsSettings,
  graphicsQualityPreset,
} from '@/state/graphicsSettings'

/** "auto" exists on phones only; "custom" is what the others are not, and can't be chosen. */
export type Quality = 'auto' | 'low' | 'medium' | 'high'

export const qualities = (): Quality[] => (isMobile() ? ['auto', 'low', 'medium', 'high'] : ['low', 'medium', 'high'])

const matches = (settings: GraphicsSettings, level: string, fields: readonly (keyof GraphicsPreset)[]) => {
  const preset = graphicsQualityPreset(level)
  return preset !== undefined && fields.every((field) => preset[field] === settings[field])
}

/** Nobody stores the word: it is read off what it stands for. */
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

/** The record after a change. A phone stops adapting by itself once the player wants something else than it would. */
export function changed(stored: GraphicsSettings, change: Partial<GraphicsSettings>): GraphicsSettings {
  const settings = { ...stored, ...change }
  if (!isMobile() || !settings.autoAdaptGraphicsEnabled) return settings
  const hasStepped = settings.autoAdaptGraphicsLevel > 0 // and drawn more coarsely, not the player
  const fields = GRAPHICS_PRESET_FIELDS.filter((field) => !hasStepped || field !== 'graphicsQuality')
  const isAsAdapted = matches(settings, getPerformanceTier(), fields)
  return isAsAdapted ? settings : { ...settings, autoAdaptGraphicsEnabled: false, autoAdaptGraphicsLevel: 0 }
}
