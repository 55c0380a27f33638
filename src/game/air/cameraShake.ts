import { MathUtils, type PerspectiveCamera } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerManager } from '@/flight/PlayerManager'

type Flight = Pick<PlayerManager, 'playerObject' | 'cameraController' | '_glideAmount' | 'getSwoopPitch'>

/**
 * Shakes the camera while the bird glides fast and low. Takes and returns the phase of the shake, which stays as it is
 * while there is none.
 */
export function shakeCamera(camera: PerspectiveCamera, flight: Flight, phase: number, dt: number): number {
  const bird = flight.playerObject
  if (!bird || flight._glideAmount <= 0.5 || flight.cameraController?.isReducedMotion()) return phase
  const { MIN_SPEED, MAX_SPEED } = GameConstants.PLAYER
  const lowness = Math.max(0, 1 - (bird.position.y - 80) / 40)
  const diving = 0.8 * MathUtils.smoothstep(flight.getSwoopPitch(), 0.3, 0.9)
  const speed = MathUtils.clamp((presentedSpeed(bird) - MIN_SPEED) / (MAX_SPEED - MIN_SPEED), 0, 1)
  const strength = speed * Math.max(lowness, diving)
  const next = phase + dt * (2 + 5 * strength)
  const amplitude = 0.15 * strength ** 2
  camera.position.x += Math.sin(2.3 * next) * amplitude
  camera.position.y += Math.sin(3.1 * next + 1.7) * amplitude
  return next
}

/** Speed at which the bird seems to fly, wind and dive included. */
export const presentedSpeed = ({ userData, velocity }: NonNullable<Flight['playerObject']>): number =>
  userData.presentationSpeed ?? velocity.z
