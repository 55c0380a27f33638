import { MathUtils } from 'three'
import type { InputHandler } from './InputHandler'

const { clamp } = MathUtils

/** How far the view of a braking bird may turn from its tail, radians. */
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

export type LookAround = Pick<InputHandler, 'lookOffset' | 'lookAroundLimits'>

/** Turns the view by radians to the right and down. */
export function lookAround(input: LookAround, right: number, down: number): void {
  const { lookOffset, lookAroundLimits } = input
  const { maxHorizontal, maxVerticalUp, maxVerticalDown } = lookAroundLimits
  lookOffset.x = clamp(lookOffset.x - right, -maxHorizontal, maxHorizontal)
  lookOffset.y = clamp(lookOffset.y - down, -maxVerticalDown, maxVerticalUp)
}
