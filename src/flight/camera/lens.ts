import { MathUtils } from 'three'
import type { CameraState } from './CameraState'

const { clamp, lerp, smoothstep } = MathUtils

const FULL_BANK = Math.PI / 4.2

type Lean = Pick<
  CameraState,
  'config' | 'player' | '_reducedMotion' | '_smoothDutch' | '_smoothHeightDip' | '_smoothBankFov'
>

/** Tips the horizon in a bank, lowers the camera a little and widens the field of view. */
export function leanWithBank(view: Lean, dt: number): void {
  const { bankAmount = 0, bankFade = 0 } = view.player.userData
  const { dutchAngleScale = 0.03, heightDipScale = 1.5, fovBreathing = 3, speedFade = true } = view.config.bankEffect
  const strength = view._reducedMotion ? 0 : speedFade ? 1 - bankFade : 1
  const bank = Math.abs(bankAmount)
  const roll = -Math.sign(bankAmount) * clamp(bank / FULL_BANK, 0, 1) ** 2 * dutchAngleScale
  view._smoothDutch = lerp(view._smoothDutch, roll * strength, 3 * dt)
  view._smoothHeightDip = lerp(view._smoothHeightDip, -bank * heightDipScale * strength, 5 * dt)
  view._smoothBankFov = lerp(view._smoothBankFov, bank * fovBreathing * strength, 4 * dt)
}

type Lens = Pick<
  CameraState,
  | 'config'
  | 'camera'
  | 'player'
  | 'initialFov'
  | 'slowDownIntensity'
  | '_reducedMotion'
  | '_swoopIntensity'
  | '_smoothBankFov'
  | '_smoothSpeedFov'
  | '_smoothSwoopFov'
  | '_smoothLowSoarFov'
>

/** Sets the field of view, which speed and swoops change and braking narrows. */
export function breatheFov(view: Lens, dt: number): void {
  const { swoopEffect, lowSoar, slowDownEffect } = view.config
  const motion = view._reducedMotion ? 0 : 1
  const speed = view.player.userData.presentationSpeed ?? view.player.velocity.z
  const rush = clamp((speed - 35) / 27, 0, 1.35)
  view._smoothSpeedFov = lerp(view._smoothSpeedFov, rush ** 2 * 1.5 * motion, 3 * dt)
  view._smoothSwoopFov = easeFov(
    view._smoothSwoopFov,
    view._swoopIntensity * swoopEffect.fovBoost * motion,
    swoopEffect,
    dt,
  )
  const soar = smoothstep(view._swoopIntensity, lowSoar.start, lowSoar.end)
  view._smoothLowSoarFov = easeFov(view._smoothLowSoarFov, soar * lowSoar.fovBoost * motion, lowSoar, dt)

  const fov =
    view.initialFov -
    slowDownEffect.fovReduction * view.slowDownIntensity +
    view._smoothBankFov +
    view._smoothSpeedFov +
    view._smoothSwoopFov +
    view._smoothLowSoarFov
  if (Math.abs(fov - view.camera.fov) > 0.01) {
    view.camera.fov = fov
    view.camera.updateProjectionMatrix()
  }
}

function easeFov(value: number, target: number, rates: { fovEnterSpeed: number; fovExitSpeed: number }, dt: number) {
  return lerp(value, target, dt * (target > value ? rates.fovEnterSpeed : rates.fovExitSpeed))
}
