import { type CapsuleParams, defaultCapsuleParams, ensurePerSignTypographyDefaults } from './capsuleParams'
import { type ColorScheme, colorSchemes } from './colorSchemes'
import { presetLooks } from './looks'

// The record is changed in place: whoever holds it, holds it for good.

/** A format brings its own look, which wins over the colours. Nothing of the last look is left. */
export function applyPreset(params: CapsuleParams, preset: string, scheme: ColorScheme): void {
  Object.assign(params, defaultCapsuleParams(), colorSchemes[scheme], presetLooks[preset])
  ensurePerSignTypographyDefaults(params)
}

/** Only the colours change. */
export function applyScheme(params: CapsuleParams, scheme: ColorScheme): void {
  Object.assign(params, colorSchemes[scheme])
}

export function createParams(preset: string, scheme: ColorScheme): CapsuleParams {
  const params = defaultCapsuleParams()
  applyPreset(params, preset, scheme)
  applyScheme(params, scheme)
  return params
}
