import { openCanvas, PIXELS_PER_UNIT } from '@/menu/signs/paintBoard'
import type { CapsuleParams } from '../../params/capsuleParams'
import { measureTextWidthWithSpacing, resolveSignTextStyle, type SignTextStyle } from './typography'

export type SignName = 'sign1' | 'sign2'

/** A sign before it is built. */
export interface SignPlan {
  readonly text: string
  readonly textStyle: SignTextStyle
  /** Of the face, without border and point. */
  readonly width: number
  readonly height: number
  /** How far its point reaches to the right; to the left if negative. */
  readonly point: number
}

const LEAST_WIDTH = 0.5
/** Of the height. */
export const POINT_DEPTH = 0.4

/** The font must be there. */
export function planSign(params: CapsuleParams, sign: SignName): SignPlan {
  const text = params[`${sign}Text`]
  const textStyle = resolveSignTextStyle(params, sign)
  const ruler = openCanvas(1, 1)
  ruler.font = textStyle.font
  const written = measureTextWidthWithSpacing(ruler, text, textStyle.letterSpacing)
  const side = params[`${sign}ArrowLeft`] ? -1 : 1
  return {
    text,
    textStyle,
    width: Math.max(LEAST_WIDTH, (written + 2 * textStyle.textPadding) / PIXELS_PER_UNIT),
    height: params.signHeight,
    point: params[`${sign}Arrow`] ? side * POINT_DEPTH * params.signHeight : 0,
  }
}
