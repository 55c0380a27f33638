import { type Color, MathUtils } from 'three'
import { type Rgb, rgb } from '@/core/cities/values'
import { GameConstants } from '@/core/GameConstants'
import { pick, type Random } from '@/core/prng'

const { clamp, lerp } = MathUtils
const { COLOR_VARIATION, COLOR_MIN, COLOR_MAX } = GameConstants.FOG
const TRIES = 10

// Colours of the fog by distance to the soulmate, from far (cold) to near (warm).

export const COLD_PALETTE = [
  rgb(0.45, 0.55, 0.72),
  rgb(0.5, 0.58, 0.7),
  rgb(0.38, 0.48, 0.65),
  rgb(0.3, 0.55, 0.68),
  rgb(0.55, 0.6, 0.72),
  rgb(0.35, 0.45, 0.62),
  rgb(0.48, 0.42, 0.65),
  rgb(0.4, 0.5, 0.7),
  rgb(0.25, 0.5, 0.72),
  rgb(0.42, 0.6, 0.65),
  rgb(0.5, 0.48, 0.72),
]
export const COOL_PALETTE = [
  rgb(0.55, 0.5, 0.68),
  rgb(0.6, 0.52, 0.65),
  rgb(0.45, 0.55, 0.72),
  rgb(0.58, 0.48, 0.62),
  rgb(0.5, 0.58, 0.65),
  rgb(0.52, 0.48, 0.72),
  rgb(0.42, 0.52, 0.7),
  rgb(0.48, 0.42, 0.68),
  rgb(0.55, 0.6, 0.68),
]
export const WARMING_PALETTE = [
  rgb(0.72, 0.55, 0.48),
  rgb(0.75, 0.58, 0.45),
  rgb(0.72, 0.58, 0.42),
  rgb(0.72, 0.55, 0.38),
  rgb(0.7, 0.5, 0.42),
  rgb(0.72, 0.6, 0.5),
  rgb(0.7, 0.52, 0.38),
  rgb(0.78, 0.55, 0.4),
  rgb(0.68, 0.58, 0.55),
]
export const WARM_PALETTE = [
  rgb(0.82, 0.62, 0.38),
  rgb(0.85, 0.58, 0.35),
  rgb(0.8, 0.55, 0.4),
  rgb(0.78, 0.6, 0.42),
  rgb(0.85, 0.65, 0.4),
  rgb(0.75, 0.48, 0.45),
  rgb(0.82, 0.52, 0.38),
  rgb(0.78, 0.62, 0.5),
  rgb(0.7, 0.5, 0.5),
  rgb(0.88, 0.6, 0.32),
]
const MOOD_PALETTES = [COLD_PALETTE, COOL_PALETTE, WARMING_PALETTE, WARM_PALETTE]

/** Colours for cities whose own colour has only muddy variations. */
const FREE_PALETTE = [
  rgb(0.8, 0.3, 0.6),
  rgb(0.7, 0.2, 0.2),
  rgb(0.3, 0.2, 0.8),
  rgb(0.8, 0.5, 0.2),
  rgb(0.2, 0.7, 0.8),
  rgb(0.6, 0.2, 0.8),
  rgb(0.54, 0.67, 0.78),
  rgb(0.78, 0.45, 0.4),
]

export interface FogMood {
  /** Closeness of the soulmate: 0 far, 1 there. */
  mood: number
  /** How much the colour palettes influence the fog, 0 to 1. */
  hintStrength: number
  /** How much every colour is blended with the city's own, 0 to 0.5. */
  cityColorInfluence: number
}

export const moodQuarter = (mood: number): number => Math.min(3, Math.floor(4 * mood))

/** Draws a random colour that hints at the distance to the soulmate, and writes it to `out`. */
export function drawMoodColor(
  out: Color,
  city: Rgb,
  { mood, hintStrength, cityColorInfluence }: FogMood,
  random: Random = Math.random,
): void {
  drawClearColor(out, MOOD_PALETTES[moodQuarter(mood)] as Rgb[], random, (channel, hint) => {
    const own = city[channel] + spread(COLOR_VARIATION, random)
    const mixed = lerp(own, hint[channel] + spread(0.2, random), hintStrength)
    return lerp(mixed, city[channel], cityColorInfluence)
  })
}

/** Draws a random variation of the city's colour, and writes it to `out`. */
export function drawFreeColor(out: Color, city: Rgb, random: Random = Math.random): void {
  drawClearColor(out, FREE_PALETTE, random, (channel) => city[channel] + spread(COLOR_VARIATION, random))
}

/**
 * Writes the first random colour that isn't muddy to `out`. After ten muddy ones it takes a colour from the palette.
 */
function drawClearColor(
  out: Color,
  palette: readonly Rgb[],
  random: Random,
  draw: (channel: keyof Rgb, hint: Rgb) => number,
): void {
  for (let i = 0; i < TRIES; i++) {
    const hint = pick(palette, random)
    const channel = (name: keyof Rgb) => clamp(draw(name, hint), COLOR_MIN, COLOR_MAX)
    out.setRGB(channel('r'), channel('g'), channel('b'))
    if (!isMuddyColor(out)) return
  }
  const { r, g, b } = pick(palette, random)
  out.setRGB(r, g, b)
}

const spread = (width: number, random: Random) => (random() - 0.5) * width

/** Whether a colour is greyish, dark, greenish or brownish. */
export function isMuddyColor({ r, g, b }: Rgb): boolean {
  const max = Math.max(r, g, b)
  const saturation = max === 0 ? 0 : (max - Math.min(r, g, b)) / max
  return (
    saturation < 0.3 ||
    (r + g + b) / 3 < 0.25 ||
    (g > r && g > b && g > 0.4 && saturation < 0.6) ||
    (r > 0.5 && g > 0.3 && g < 0.6 && b < 0.4 && saturation < 0.5)
  )
}
