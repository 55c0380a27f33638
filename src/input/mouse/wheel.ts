import { MathUtils } from 'three'
import type { DeviceCalls, DeviceState } from '../DeviceState'

type Wheel = Pick<
  DeviceState,
  | '_scrollAltitudeBudgetSec'
  | '_scrollAltitudeIntentY'
  | '_scrollIntentLastMs'
  | '_controlMode'
  | '_invertYAxis'
  | '_lastInputDevice'
> &
  Pick<DeviceCalls, 'isTouchControlsEnabled' | 'isPlayBlocked'>

const PIXELS_PER_UNIT = [1, 16, 400] // by `deltaMode` of the wheel event: pixels, lines, pages
const NOTCH_PX = 100
const SECONDS_PER_NOTCH = 0.22
const MOST_SECONDS = 0.4

/**
 * Adds a short time of full climb or descent for every notch of the wheel. A notch in the other direction first reduces
 * the time that is left.
 */
export function turnWheel(input: Wheel, event: WheelEvent): void {
  if (input._controlMode !== 'keyboard' || input.isTouchControlsEnabled() || input.isPlayBlocked()) return
  const notches = (event.deltaY * PIXELS_PER_UNIT[event.deltaMode]) / NOTCH_PX
  const bought = notches * SECONDS_PER_NOTCH * (input._invertYAxis ? -1 : 1)
  input._scrollAltitudeBudgetSec = MathUtils.clamp(input._scrollAltitudeBudgetSec + bought, -MOST_SECONDS, MOST_SECONDS)
  input._lastInputDevice = 'keyboard'
}

/**
 * Turns the time that the wheel has added into vertical input. Called once a frame; the last frame gets the fraction
 * that is left.
 */
export function spendWheel(input: Wheel): void {
  const now = performance.now()
  const dt = Math.min(0.05, (now - (input._scrollIntentLastMs || now)) / 1000)
  input._scrollIntentLastMs = now
  const budget = input._scrollAltitudeBudgetSec
  if (budget === 0) {
    input._scrollAltitudeIntentY = 0
  } else if (dt > 0) {
    const spent = Math.sign(budget) * Math.min(Math.abs(budget), dt)
    const left = budget - spent
    input._scrollAltitudeBudgetSec = Math.abs(left) < 0.0001 ? 0 : left
    input._scrollAltitudeIntentY = spent / dt
  }
}
