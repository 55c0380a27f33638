import { Object3D, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'

/** What others read of the flight, fresh after every step. Angles in radians. */
export type FlightReadouts = {
  isPlayer: true
  baseHeight: number // the middle of the band in which the bird climbs and dives
  presentationSpeed?: number // units per second, smoothed, with wind and dive
  pitchAmount?: number // positive: nose down
  mouseHeightOffset?: number // how far above the object the model flies
  verticalIntentSmoothed?: number // -1 climbs, 1 dives
  yawRate?: number // per second, ±3 at most
  bankOffset?: Vector3 // how far the bank has swung the model aside, in world axes
  bankAmount?: number // negative: left wing down
  rollAmount?: number
  bankFade?: number // 0 at cruising speed, 1 from 62 up
  rotationMomentum?: number // -1..1, positive turns left
}

/**
 * The bird in the world. It only ever turns about y; its one child, the model, banks, pitches and moves up and down.
 * It faces its own +z, its left wing points along +x.
 */
export class PlayerObject extends Object3D {
  readonly velocity = new Vector3(0, 0, GameConstants.PLAYER.DEFAULT_SPEED) // z: forward speed
  declare userData: FlightReadouts

  constructor(baseHeight: number) {
    super()
    this.userData = { isPlayer: true, baseHeight }
  }
}
