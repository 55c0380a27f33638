import { GameConstants } from '@/core/GameConstants'
import { clamp, mix } from '@/core/maths'

const { BASE_RADIUS, MAX_RADIUS } = GameConstants.COO

/** Strength of a coo from 0 to 1, between its smallest and its largest radius. */
export function cooStrength(radius: number, base: number = BASE_RADIUS, max: number = MAX_RADIUS): number {
  return clamp((radius - base) / Math.max(0.0001, max - base), 0, 1)
}

/** Colour of the coo meter: amber, and ever greener from a strength of 0.82 on. */
export function cooStrengthColor(strength: number): string {
  const ripe = Math.max(0, (strength - 0.82) / 0.18)
  const channel = (amber: number, green: number) => Math.round(mix(amber, green, ripe))
  return `rgb(${channel(198, 120)}, ${channel(150, 175)}, ${channel(44, 125)})`
}
