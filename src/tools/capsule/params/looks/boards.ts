import type { CapsuleLook } from '../capsuleParams'

/** Thin, weathered street signs, as all but the plainest looks have them. */
export const weatheredBoards: CapsuleLook = {
  signScale: 2.95,
  signHeight: 0.58,
  cornerRadius: 0.1,
  borderColor: '#000000',
  textColor: '#0d0d0d',
  signAdvancedMaterialEnabled: true,
  signFaceRoughness: 1,
  textPadding: 72,
  fontSize: 252,
  sign1FontSize: 192,
  chunkyTextDepth: 1.5,
  signGradientEnabled: true,
  signGradientAngle: 115,
  signGradientStrength: 0.3,
  signInnerBorderOpacity: 0.25,
  signInnerBorderMarginColor: '#030303',
  signWeatheringVignette: 0.12,
  signScratches: 0.31,
  signScratchCount: 200,
}

/** Street signs in the shape of arrows that point away from each other. */
export const arrowBoards: CapsuleLook = {
  ...weatheredBoards,
  sign1Arrow: true,
  sign1ArrowLeft: true,
  signDepth: 0.145,
  borderWidth: 0.02,
  signBorderRoughness: 0.78,
  signBorderMetalness: 1,
  signFaceMetalness: 0.24,
  signTextOffsetY: 9,
  sign2TextPadding: 136,
  sign2FontSize: 148,
  sign2LetterSpacing: -7,
}
