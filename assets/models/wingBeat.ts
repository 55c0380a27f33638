import { aroundCycle } from './curve'
import { fingers, mirrored, type Turns } from './skeleton'

/** Duration of one beat, seconds. */
export const beatLength = 0.6

/** The moment of the beat, 0 to 1, at which the wings pass the glide on their way down. */
export const glideMoment = 0.39

/**
 * The key poses of a beat, in degrees. raise: wing up. sweep, fold: arm and hand back. twist: leading edge down. lift:
 * hand up against the arm. slots: how far the outer feathers part, 0 to 1. heave: body up, in the model's units. nod:
 * nose down.
 */
const beat = aroundCycle([
  // moment, raise, sweep, twist, lift, fold, slots, heave, nod
  [0.03, 46, 2, -12, 4, 16, 0.5, -0.12, 0.4],
  [0.12, 54, -3, -5, 8, 3, 0.2, -0.2, 0],
  [0.26, 33, -7, -1, 10, -2, 0.1, -0.08, -0.8],
  [glideMoment, 7, -5, -7, 4, 5, 0.25, 0.06, -1],
  [0.52, -20, -9, -3, 5, 2, 0.2, 0.2, -0.5],
  [0.62, -34, -11, -5, -4, 7, 0.2, 0.24, 0.3],
  [0.72, -25, 5, -14, -15, 36, 0.7, 0.16, 1],
  [0.84, 6, 11, -20, -22, 50, 1, 0.02, 1],
  [0.94, 33, 8, -17, -8, 36, 0.9, -0.08, 0.8],
])

/** The pose at a moment of the beat, 0 to 1. */
export function beatPose(moment: number): { turns: Turns; heave: number } {
  const [raise, sweep, twist, lift, fold, slots, heave, nod] = beat(moment)
  const wing: Record<string, [number, number, number]> = {
    wing: [twist, 0, -raise],
    arm: [0, -sweep, 0],
    hand: [0.5 * twist, -fold, -lift],
  }
  for (const [i, finger] of fingers.entries()) {
    wing[finger] = [-16 * slots, (i - 1) * 2.2 * slots, -(i + 1) * 1.1 * slots - 0.12 * i * lift]
  }
  const turns: Record<string, [number, number, number]> = {
    body: [nod, 0, 0],
    head: [0, -0.8 * nod, 0],
    tail: [-2 * nod, 0, 0],
  }
  for (const [bone, turn] of Object.entries(wing)) turns[bone] = turns[mirrored(bone)] = turn
  return { turns, heave }
}
