import { type CapsuleParams, defaultCapsuleParams, ensurePerSignTypographyDefaults } from './capsuleParams'
import { type ColorScheme, colorSchemes } from './colorSchemes'
import { presetLooks } from './looks'

// The record of parameters is changed in place, since many objects hold it.

/** Applies the colours of a scheme, and over them the look of a format. No value of the previous look remains. */
export function applyPreset(params: CapsuleParams, preset: string, scheme: ColorScheme): void {
  Object.assign(params, defaultCapsuleParams(), colorSchemes[scheme], presetLooks[preset])
  ensurePerSignTypographyDefaults(params)
}

/** Applies the colours of a scheme, and leaves everything else as it is. */
export function applyScheme(params: CapsuleParams, scheme: ColorScheme): void {
  Object.assign(params, colorSchemes[scheme])
}

export function createParams(preset: string, scheme: ColorScheme): CapsuleParams {
  const params = defaultCapsuleParams()
  applyPreset(params, preset, scheme)
  applyScheme(params, scheme)
  return params
}
