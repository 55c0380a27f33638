import type { CapsuleParams } from '../../params/capsuleParams'

/** Text style of a sign. Sizes are pixels of its texture. */
export interface SignTextStyle {
  readonly font: string
  readonly fontSize: number
  readonly letterSpacing: number
  readonly textPadding: number
  /** Shifts the text downwards. */
  readonly textOffsetY: number
}

/** The text style of one sign. Values that it leaves open are those of both signs. */
export function resolveSignTextStyle(params: CapsuleParams, sign: 'sign1' | 'sign2'): SignTextStyle {
  const fontSize = params[`${sign}FontSize`] ?? params.fontSize
  const fontStyle = params[`${sign}FontStyle`] ?? params.fontStyle
  const fontWeight = params[`${sign}FontWeight`] ?? params.fontWeight
  const fontFamily = params[`${sign}FontFamily`] ?? params.fontFamily
  return {
    font: `${fontStyle || 'normal'} ${fontWeight} ${fontSize}px ${fontFamily}`,
    fontSize,
    letterSpacing: params[`${sign}LetterSpacing`] ?? 0,
    textPadding: params[`${sign}TextPadding`] ?? params.textPadding,
    textOffsetY: params[`${sign}TextOffsetY`] ?? params.signTextOffsetY,
  }
}

type Ruler = Pick<CanvasRenderingContext2D, 'measureText'>

/**
 * Width of a text. `spacing` is added between letters, but not after the last. Without it the font's own kerning is
 * used.
 */
export function measureTextWidthWithSpacing(context: Ruler, text: string, spacing = 0): number {
  if (!spacing) return context.measureText(text).width
  const letters = [...text]
  return letters.reduce(
    (width, letter) => width + context.measureText(letter).width + spacing,
    letters.length && -spacing,
  )
}

/** Draws a text that is centred at x. */
export function drawSpacedText(
  context: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  spacing = 0,
  mode: 'fill' | 'stroke' = 'fill',
): void {
  const draw = (part: string, at: number) =>
    mode === 'fill' ? context.fillText(part, at, y) : context.strokeText(part, at, y)
  let at = x - measureTextWidthWithSpacing(context, text, spacing) / 2
  context.textAlign = 'left'
  for (const letter of spacing ? text : [text]) {
    draw(letter, at)
    at += context.measureText(letter).width + spacing
  }
}

/** Baseline at which the visible letters are centred vertically, whatever space the font leaves above and below. */
export function findBaseline(context: Ruler, text: string, height: number, { textOffsetY }: SignTextStyle): number {
  const { actualBoundingBoxAscent, actualBoundingBoxDescent } = context.measureText(text)
  return (height + actualBoundingBoxAscent - actualBoundingBoxDescent) / 2 + textOffsetY
}
