import type { Color } from 'three'

/** For shaders that mix colours as a painter does: by the numbers that stand in their texts, not in linear light. */
export const screenColor = (color: Color, text: string): Color => color.set(text).convertLinearToSRGB()
