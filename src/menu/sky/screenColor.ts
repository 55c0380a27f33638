import type { Color } from 'three'

/** Sets a colour to the sRGB values of its CSS text instead of linear ones, for shaders that mix colours in sRGB. */
export const screenColor = (color: Color, text: string): Color => color.set(text).convertLinearToSRGB()
