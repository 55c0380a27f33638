import { clamp, mix } from '@/core/maths'

/** Colours of a streak's number: dark grey up to 10 pigeons, gold at 55, green from 100 on. */
const COLORS = [
  [26, 26, 26],
  [220, 190, 20],
  [34, 197, 54],
]
const LAYERS = 5

/** CSS shadow that makes the number of a streak look thick. Its colour tells how long the streak is. */
export function comboDepth(count: number): string {
  const progress = 2 * clamp((count - 10) / 90, 0, 1)
  const from = progress > 1 ? 1 : 0
  const color = COLORS[from].map((value, channel) => mix(value, COLORS[from + 1][channel], progress - from))
  return Array.from({ length: LAYERS }, (_, layer) => {
    const rgb = color.map((value) => Math.round(Math.round(value) * (1 - 0.12 * layer)))
    return `${layer + 1}px ${layer + 1}px 0 rgb(${rgb.join(', ')})`
  }).join(', ')
}
