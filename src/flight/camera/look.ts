import { MathUtils } from 'three'
import type { CameraState } from './CameraState'

const { clamp, lerp } = MathUtils

type FlightLook = Pick<
  CameraState,
  'config' | 'inputHandler' | 'isSlowingDown' | 'flightLookOffsetX' | 'flightLookOffsetY' | '_flightUpAssistIntensity'
>

/** Turns the view with the pointer or the right stick while the bird flies on. */
export function lookWhileFlying(view: FlightLook, dt: number): void {
  const { flightLook } = view.config
  const { upwardAssist } = flightLook
  const controls = view.inputHandler
  if (!flightLook.enabled || !controls) {
    turnView(view, 0, 0, Math.min(1, 3 * dt))
    assist(view, 0, 4 * dt)
    return
  }
  const { x, y } = controls.getFlightLookOffset?.() ?? controls.getMouseScreenOffset()

  if (upwardAssist.enabled && !view.isSlowingDown) {
    const range = Math.max(0.0001, upwardAssist.maxInput - upwardAssist.inputDeadzone)
    const want = clamp((-y - upwardAssist.inputDeadzone) / range, 0, 1)
    const rising = want > view._flightUpAssistIntensity
    assist(view, want, dt * (rising ? upwardAssist.engageSpeed : upwardAssist.releaseSpeed))
  } else {
    assist(view, 0, 4 * dt)
  }

  const recentring = upwardAssist.enabled && y >= -upwardAssist.inputDeadzone
  const rate = flightLook.smoothing * (recentring ? upwardAssist.recenterBoost : 1)
  const reach = y < 0 ? flightLook.maxVerticalUp : flightLook.maxVerticalDown
  turnView(view, -x * flightLook.maxHorizontal, -y * reach, Math.min(1, rate * dt))
  const resting = Math.abs(x) <= 0.02 && Math.abs(y) <= 0.02 && !controls.isRightStickActive?.()
  if (resting) turnView(view, 0, 0, Math.min(1, 0.2 * dt))
}

function turnView(view: FlightLook, yaw: number, pitch: number, share: number): void {
  view.flightLookOffsetX = lerp(view.flightLookOffsetX, yaw, share)
  view.flightLookOffsetY = lerp(view.flightLookOffsetY, pitch, share)
}

function assist(view: FlightLook, intensity: number, share: number): void {
  view._flightUpAssistIntensity = lerp(view._flightUpAssistIntensity, intensity, Math.min(1, share))
}

type LookAround = Pick<
  CameraState,
  'config' | 'inputHandler' | 'isSlowingDown' | 'currentLookOffsetX' | 'currentLookOffsetY'
>

/** Turns the view around a braking bird, and back behind the bird when it flies on. */
export function lookAround(view: LookAround, dt: number): void {
  const { enabled, easeInSpeed, easeBackSpeed } = view.config.lookAround
  if (!enabled) return
  if (view.isSlowingDown && view.inputHandler) {
    const { x, y } = view.inputHandler.getLookOffset()
    const share = Math.min(1, dt * easeInSpeed)
    view.currentLookOffsetX = lerp(view.currentLookOffsetX, x, share)
    view.currentLookOffsetY = lerp(view.currentLookOffsetY, y, share)
    return
  }
  view.currentLookOffsetX = lerp(view.currentLookOffsetX, 0, easeBackSpeed * dt)
  view.currentLookOffsetY = lerp(view.currentLookOffsetY, 0, easeBackSpeed * dt)
  if (Math.abs(view.currentLookOffsetX) < 0.01 && Math.abs(view.currentLookOffsetY) < 0.01) {
    view.currentLookOffsetX = view.currentLookOffsetY = 0
    view.inputHandler?.resetLookOffset()
  }
}
