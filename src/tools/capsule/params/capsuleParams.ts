import { birdDefaults } from './defaults/birds'
import { cityDefaults } from './defaults/city'
import { pictureDefaults } from './defaults/picture'
import { signDefaults } from './defaults/signs'
import { skyDefaults } from './defaults/sky'
import { stageDefaults } from './defaults/stage'

/** All parameters of a poster, with their defaults. */
const defaults = {
  ...stageDefaults,
  ...skyDefaults,
  ...signDefaults,
  ...cityDefaults,
  ...birdDefaults,
  ...pictureDefaults,
}

export type CapsuleParams = typeof defaults
/** The parameters that a look or a colour scheme sets. */
export type CapsuleLook = Partial<CapsuleParams>

/** Creates a new record with the defaults. */
export const defaultCapsuleParams = (): CapsuleParams => ({ ...defaults })

/** Copies the text style of both signs to each of them, where it has no value of its own. */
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
