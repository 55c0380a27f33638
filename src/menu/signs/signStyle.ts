import type { MenuParams } from '../params'

/** How the boards of a post look. Lengths are units of the scene, those within a face pixels: 512 to a unit. */
export interface SignStyle {
  postHeight: number
  postMetalness: number
  postRoughness: number
  signBorderMetalness: number
  signBorderRoughness: number
  signFaceColor: string
  signMetalness: number
  signRoughness: number
  /** How much a face shines by itself. */
  signEmissiveIntensity: number
  textColor: string
  font: string
  textPadding: number
  textOffsetY: number
  signHeight: number
  signDepth: number
  cornerRadius: number
  borderWidth: number
  /** Extra length of every arm. */
  armOffset: number
  poleDistanceOffset: number
  signGradientEnabled: boolean
  signGradientColor: string
  signGradientAngle: number // degrees
  signGradientStrength: number
  signInnerBorderOpacity: number
  signInnerBorderMarginColor: string
  signInnerBorderMarginOpacity: number
  signWeatheringGrain: number
  signWeatheringVignette: number
  signScratches: number
  signScratchCount: number
}

export function mainStyle(params: MenuParams): SignStyle {
  const { fontWeight, fontSize, fontFamily, signFaceMetalness, signFaceRoughness, signFaceEmissive } = params
  return {
    ...params,
    signMetalness: signFaceMetalness,
    signRoughness: signFaceRoughness,
    signEmissiveIntensity: signFaceEmissive,
    font: `${fontWeight} ${fontSize}px ${fontFamily}`,
  }
}

/** Style of the smaller post. Its boards are lighter and less worn, so that they can be read. */
export function secondaryStyle(params: MenuParams): SignStyle {
  return {
    ...mainStyle(params),
    postHeight: params.secondaryPostHeight,
    signEmissiveIntensity: Math.max(0.85, params.signFaceEmissive + 0.1),
    signFaceColor: '#ebe5da',
    signGradientEnabled: false,
    signWeatheringGrain: Math.min(0.06, params.signWeatheringGrain),
    signWeatheringVignette: Math.min(0.08, params.signWeatheringVignette),
    signScratches: Math.min(0.12, params.signScratches),
  }
}
