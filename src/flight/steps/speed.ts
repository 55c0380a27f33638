/*
 * Sets the speed that the bird aims for and derives the speed at which it moves. The first part
 * changes the target velocity from thrust, braking or coasting. The second starts from the bird's
 * eased velocity and adds wind, dive and low-flight effects for this frame. Its result goes to the
 * frame for movement, and a smoothed copy goes to the flight state and the bird's userData.
 */
import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { windSystem } from '@/core/wind'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { damp, lerp, smoothstep } = MathUtils

type TargetSpeed = Pick<
  FlightState,
  | 'steering'
  | 'hoverSpeed'
  | 'maxPlayerSpeed'
  | 'playerAcceleration'
  | 'playerDeceleration'
  | 'forwardMomentum'
  | 'rotationMomentum'
  | 'targetPlayerVelocity'
  | '_storedBankEnergy'
  | '_prevBankSign'
>

export function chooseSpeed(flight: TargetSpeed, frame: FlightFrame): void {
  const target = flight.targetPlayerVelocity
  if (frame.thrusting) {
    const gain = flight.playerAcceleration * frame.dt * flight.forwardMomentum
    // The gain grows with forward momentum, so thrust builds up gradually. Braking stops at the
    // hover speed rather than at 0.
    target.z = Math.min(flight.maxPlayerSpeed, target.z + gain)
  } else if (frame.braking) {
    target.z = Math.max(flight.hoverSpeed, target.z - flight.playerDeceleration * frame.dt)
  } else {
    target.z = lerp(target.z, coastingSpeed(flight, frame), 1.5 * frame.dt)
  }
}

/**
 * The speed that a bird approaches while it neither thrusts nor brakes. At low speed a held bank costs speed and stores
 * energy, which comes back as speed when the bird levels out, and more strongly when it turns to the other side. At
 * high speed a bank adds speed instead.
 */
function coastingSpeed(flight: TargetSpeed, { dt, bankFade, bankFraction }: FlightFrame): number {
  const slow = 1 - bankFade
  let boost = 0
  if (bankFraction > 0.15) {
    // Energy is capped at 6, which a full bank reaches from empty after 2.4 s.
    flight._storedBankEnergy = Math.min(flight._storedBankEnergy + bankFraction * dt * 2.5, 6)
  } else if (flight._storedBankEnergy > 0.1) {
    // The boost raises the speed being approached, not the speed itself. An energy of 4 adds 10 at
    // low speed and nothing once bankFade is 1. Remainders below 0.1 are cleared.
    boost = 2.5 * flight._storedBankEnergy * slow
    flight._storedBankEnergy *= 1 - 3 * dt
    if (flight._storedBankEnergy < 0.1) flight._storedBankEnergy = 0
  }

  const side = Math.abs(flight.rotationMomentum) > 0.08 ? Math.sign(flight.rotationMomentum) : 0
  if (side !== 0) {
    // The last clear side is kept through the dead zone of 0.08, so a pause in straight flight
    // still counts as a change of side. Spending 70 % of the energy and storing the new side keep
    // the bonus from repeating on the next frame.
    if (side === -flight._prevBankSign && flight._storedBankEnergy > 0.3) {
      boost += 3 * flight._storedBankEnergy * slow
      flight._storedBankEnergy *= 0.3
    }
    flight._prevBankSign = side
  }

  const drag = bankFraction ** 2 * flight.steering.entryDragScale * slow
  return GameConstants.PLAYER.DEFAULT_SPEED * (1 + 0.15 * bankFraction * bankFade) - drag + boost
}

type FlownSpeed = Pick<
  FlightState,
  | 'altitudeConfig'
  | 'altitudeFeel'
  | 'avoidanceConfig'
  | 'speedFeel'
  | 'hoverSpeed'
  | 'minPlayerSpeed'
  | 'maxPlayerSpeed'
  | 'speedSustainBase'
  | 'windEnabled'
  | 'currentWindEffect'
  | 'currentHeadwindIntensity'
  | '_altFlowPitch'
  | '_mouseHeightOffset'
  | '_avoidanceFallbackActive'
  | '_presentationSpeed'
>

/** Works out how fast the bird moves: its own speed, with wind and dive, and with more speed low in its band. */
export function applyWindAndDive(flight: FlownSpeed, bird: PlayerObject, frame: FlightFrame): void {
  const { altitudeFeel, altitudeConfig, speedSustainBase } = flight
  // The effects below go into a local value and are not written back to the velocity, so wind and
  // dive don't accumulate from frame to frame.
  let speed = bird.velocity.z

  if (flight.windEnabled) {
    windSystem.update(frame.dt)
    const effect = windSystem.calculateWindEffect(bird.rotation.y)
    flight.currentWindEffect = effect
    flight.currentHeadwindIntensity = windSystem.getHeadwindIntensity(bird.rotation.y)
    // A tailwind may lift the speed to 1.2 times the maximum, and a headwind may lower it to 0.6
    // times the minimum.
    speed =
      effect >= 0
        ? Math.min(1.2 * flight.maxPlayerSpeed, speed + effect)
        : Math.max(0.6 * flight.minPlayerSpeed, speed + effect)
  }

  const gain = flight._altFlowPitch >= 0 ? altitudeFeel.windDiveGain : altitudeFeel.windClimbCost
  // The sine keeps the sign of the pitch: a positive one adds speed by the dive gain, a negative
  // one costs speed by the climb cost.
  speed = Math.max(0.6 * flight.hoverSpeed, speed + Math.sin(flight._altFlowPitch) * gain)

  const depth = Math.max(0, -flight._mouseHeightOffset) / altitudeConfig.maxDescentOffset
  // The bonus moves from speedSustainBase to 6 between 55 % and 85 % of the maximum descent, and
  // is halfway at 70 %.
  speed += lerp(speedSustainBase, 6, smoothstep(depth, 0.55, 0.85))
  if (flight._avoidanceFallbackActive) speed *= flight.avoidanceConfig.fallbackSpeedDampen

  frame.speed = speed
  // Without an earlier value the smoothing starts at the current speed, so the first frame shows
  // no ramp from 0.
  flight._presentationSpeed = damp(flight._presentationSpeed ?? speed, speed, flight.speedFeel.presSmoothRate, frame.dt)
  bird.userData.presentationSpeed = flight._presentationSpeed
}
