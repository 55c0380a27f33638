import { Object3D, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'

/** State of the flight that the rest of the game reads, updated every frame. Angles are radians. */
export type FlightReadouts = {
  isPlayer: true
  baseHeight: number // height around which the bird climbs and dives
  presentationSpeed?: number // smoothed speed with wind and dive, units per second
  pitchAmount?: number // nose down is positive
  mouseHeightOffset?: number // height of the model above the object
  verticalIntentSmoothed?: number // vertical input: -1 climbs, 1 dives
  yawRate?: number // turn per second, -3..3; left is positive
  bankOffset?: Vector3 // how far the bank has swung the model aside, in world axes
  bankAmount?: number // left wing down is negative
  rollAmount?: number // bank and tilt together
  bankFade?: number // 0 up to cruising speed, 1 from speed 62 on
  rotationMomentum?: number // smoothed steering, -1..1; left is positive
}

/**
 * The bird in the world. It only ever turns about y; its one child, the model, banks, pitches and moves up and down.
 * It faces its own +z, its left wing points along +x.
 */
export class PlayerObject extends Object3D {
  readonly velocity = new Vector3(0, 0, GameConstants.PLAYER.DEFAULT_SPEED) // only z is used: the forward speed
  declare userData: FlightReadouts

  constructor(baseHeight: number) {
    super()
    this.userData = { isPlayer: true, baseHeight }
  }
}
