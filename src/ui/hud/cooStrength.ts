import { GameConstants } from '@/core/GameConstants'

const { BASE_RADIUS, MAX_RADIUS } = GameConstants.COO

/** How far a coo has grown from its weakest to its strongest, 0 to 1. */
export function cooStrength(radius: number, base: number = BASE_RADIUS, max: number = MAX_RADIUS): number {
  return Math.min(1, Math.max(0, (radius - base) / Math.max(0.0001, max - base)))
}

/** Amber, and from 0.82 on greener and greener. */
export function cooStrengthColor(strength: number): string {
  const ripe = Math.max(0, (strength - 0.82) / 0.18)
  const mix = (amber: number, green: number) => Math.round(amber + ripe * (green - amber))
  return `rgb(${mix(198, 120)}, ${mix(150, 175)}, ${mix(44, 125)})`
}
