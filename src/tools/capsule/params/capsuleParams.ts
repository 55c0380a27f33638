import { birdDefaults } from './defaults/birds'
import { cityDefaults } from './defaults/city'
import { pictureDefaults } from './defaults/picture'
import { signDefaults } from './defaults/signs'
import { skyDefaults } from './defaults/sky'
import { stageDefaults } from './defaults/stage'

/** All that can be tuned about a poster. */
const defaults = {
  ...stageDefaults,
  ...skyDefaults,
  ...signDefaults,
  ...cityDefaults,
  ...birdDefaults,
  ...pictureDefaults,
}

export type CapsuleParams = typeof defaults
/** Some of them. */
export type CapsuleLook = Partial<CapsuleParams>

/** A new record. */
export const defaultCapsuleParams = (): CapsuleParams => ({ ...defaults })

/** Each sign gets its own copy of what both have in common, unless it has a value already. */
export function ensurePerSignTypographyDefaults(params: CapsuleParams): void {
  for (const sign of ['sign1', 'sign2'] as const) {
    params[`${sign}TextPadding`] ??= params.textPadding
    params[`${sign}TextOffsetY`] ??= params.signTextOffsetY
    params[`${sign}FontSize`] ??= params.fontSize
    params[`${sign}FontWeight`] ??= params.fontWeight
    params[`${sign}LetterSpacing`] ??= 0
    params[`${sign}FontStyle`] ||= params.fontStyle
    params[`${sign}FontFamily`] ||= params.fontFamily
  }
}
