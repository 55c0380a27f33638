import { clamp } from '@/core/maths'
import { sampleHeightmapWorld } from '../heights/HeightmapManager'
import { STREET_LEVEL_Y } from '../levels'
import type { Driving } from './CarLights'
import { findOnRoad, type RoadPlace } from './Road'
import type { Street } from './shareCars'

/** A car on a street. Between two calls of `driveOn` it moves straight on. */
export class Car implements RoadPlace, Driving {
  x = 0
  y = 0
  z = 0
  dx = 0
  dz = 0
  segment = 0
  t = 0
  glow = 0
  direction = 1
  /** Whether the car fades out, because another street needs it more. */
  isLeaving = false
  /** Time of the last call of `driveOn`, in seconds. */
  start = 0
  /** Time at which the car reaches the next bend and has to `driveOn`. */
  due = 0

  constructor(
    public street: Street,
    readonly speed: number,
  ) {}

  get tPerSecond(): number {
    return (this.speed * this.direction) / this.street.road.totalLength
  }

  get glowPerSecond(): number {
    return this.isLeaving ? -1 : 1
  }

  /** Moves the car to one end of its road, or close to it, and lets it drive to the other. */
  restart(): void {
    this.direction = Math.random() < 0.5 ? 1 : -1
    this.t = 0.1 * Math.random()
    if (this.direction < 0) this.t = 1 - this.t
    this.segment = 0
  }

  /** Updates `t` and `glow`, which have changed since the start. */
  advance(time: number): void {
    const driven = time - this.start
    this.t += this.tPerSecond * driven
    if (this.t > 1 || this.t < 0) this.restart()
    this.glow = clamp(this.glow + this.glowPerSecond * driven, 0, 1)
  }

  /** Turns the car into the direction of its road. */
  driveOn(time: number): void {
    const { road, heights } = this.street
    const { cumulativeDist, totalLength } = road
    const metres = this.t * totalLength
    findOnRoad(road, metres, this)
    this.y = STREET_LEVEL_Y + sampleHeightmapWorld(this.x, this.z, heights)
    const bend = cumulativeDist[this.direction > 0 ? this.segment + 1 : this.segment]
    this.start = time
    this.due = heights ? time : time + Math.abs(bend - metres) / this.speed // on hills the height changes all the time
  }
}
