import { MathUtils } from 'three'

const { clamp } = MathUtils

/** Limits for the view around a braking bird: how far it may turn away from the usual view from behind, radians. */
export interface LookLimits {
  maxHorizontal: number
  maxVerticalUp: number
  maxVerticalDown: number
}

export const DEFAULT_LOOK_AROUND_LIMITS: Readonly<LookLimits> = {
  maxHorizontal: Math.PI,
  maxVerticalUp: Math.PI / 3,
  maxVerticalDown: Math.PI / 3,
}

/** The view around a braking bird and its limits, radians: x to the left, y up. */
export interface LookAround {
  readonly lookOffset: { x: number; y: number }
  readonly lookAroundLimits: LookLimits
}

/** Limits the view around a braking bird. A limit that is given as undefined goes back to its default. */
export function limitLook({ lookAroundLimits }: LookAround, limits: Partial<LookLimits>): void {
  for (const side of Object.keys(limits) as (keyof LookLimits)[]) {
    lookAroundLimits[side] = limits[side] ?? DEFAULT_LOOK_AROUND_LIMITS[side]
  }
}

/** Turns the view around a braking bird, by radians to the right and down. */
export function lookAround(input: LookAround, right: number, down: number): void {
  const { lookOffset, lookAroundLimits } = input
  const { maxHorizontal, maxVerticalUp, maxVerticalDown } = lookAroundLimits
  lookOffset.x = clamp(lookOffset.x - right, -maxHorizontal, maxHorizontal)
  lookOffset.y = clamp(lookOffset.y - down, -maxVerticalDown, maxVerticalUp)
}
