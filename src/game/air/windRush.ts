import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { setWindAmbience } from '@/state/audio/AudioManager'

/** Sets the sound of the wind by the speed of the bird. */
export function hearWind(speed: number): void {
  const { DEFAULT_SPEED, MAX_SPEED } = GameConstants.PLAYER
  const cruise = 0.95 * DEFAULT_SPEED
  const share = (from: number, to: number) => MathUtils.clamp((speed - from) / (to - from), 0, 1)
  setWindAmbience(share(cruise, 1.32 * MAX_SPEED) ** 2, share(6, cruise))
}
