import { openCanvas, PIXELS_PER_UNIT } from '@/menu/signs/paintBoard'
import type { CapsuleParams } from '../../params/capsuleParams'
import { measureTextWidthWithSpacing, resolveSignTextStyle, type SignTextStyle } from './typography'

export type SignName = 'sign1' | 'sign2'

/** Text and size of a sign that is to be built. Lengths are units of the scene. */
export interface SignPlan {
  readonly text: string
  readonly textStyle: SignTextStyle
  /** Width of the face, without the border and the point of an arrow. */
  readonly width: number
  readonly height: number
  /** Length of an arrow's point, negative when it points to the left. 0 for a board without a point. */
  readonly point: number
}

const LEAST_WIDTH = 0.5
/** Length of an arrow's point as a share of the sign's height. */
export const POINT_DEPTH = 0.4

/** Plans a sign that is wide enough for its text. The font has to be loaded already. */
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
