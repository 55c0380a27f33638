import type { DeviceState } from '../DeviceState'

export type StickTricks = Pick<DeviceState, '_pad' | '_rollRequest' | '_clapRequest'>

const WINDOW_MS = 340
const FLICKED = 0.6
const BACK_AT_CENTRE = 0.25

/** Two flicks of the left stick to one side ask for a barrel roll, two forward ones for a wing clap. */
export function detectStickTricks(input: StickTricks, x: number, forward: number, now: number): void {
  const pad = input._pad
  if (Math.abs(x) < BACK_AT_CENTRE) pad.rollArmed = true
  if (pad.rollArmed && Math.abs(x) > FLICKED) {
    const side = Math.sign(x)
    if (side === pad.rollFlick && now - pad.rollFlickAt < WINDOW_MS) input._rollRequest = side
    pad.rollFlick = side
    pad.rollFlickAt = now
    pad.rollArmed = false
  }
  if (forward < BACK_AT_CENTRE) pad.clapArmed = true
  if (pad.clapArmed && forward > FLICKED) {
    if (now - pad.clapFlickAt < WINDOW_MS) input._clapRequest = true
    pad.clapFlickAt = now
    pad.clapArmed = false
  }
}
