import { Euler, MathUtils, Matrix4, Object3D, Quaternion, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'

const { randFloat, randInt, randFloatSpread } = MathUtils

/** One seed of a group. */
export interface Seed {
  /** Position, rotation and size in the group. */
  readonly place: Matrix4
  readonly shade: number // 0 to 1, between two shades of gold
  /** Position, rotation and size in the world, as last drawn. */
  readonly world: Matrix4
  /** Distance from the camera, as last drawn. */
  distance: number
}

/** Seeds in the air: a small group, or now and then a cluster that is worth more. Drawn by the `SeedSwarm`. */
export class Pickup extends Object3D {
  /** The seeds are being pulled into the bird, after a discovery. */
  beingSucked = false
  /** Progress of that movement, 0 to 1. */
  suckProgress = 0

  readonly seeds: Seed[]
  /** Distance from the camera, as last drawn. */
  distance = 0
  /** Radius within which a click hits the group. */
  readonly hitRadius: number
  readonly rotationSpeed = randFloat(0.3, 0.7) // radians a second
  readonly bobSpeed = randIn(GameConstants.PICKUP.BOB_SPEED_RANGE) // radians a second
  readonly bobHeight = randIn(GameConstants.PICKUP.BOB_HEIGHT_RANGE)
  readonly restHeight = randIn(GameConstants.PICKUP.HEIGHT_RANGE)

  constructor(
    readonly gridKey: string,
    readonly isCluster: boolean,
  ) {
    super()
    const { SEED_COUNT, SPREAD, HITBOX_RADIUS } = GameConstants.PICKUP.CLUSTER
    const count = isCluster ? randInt(SEED_COUNT.min, SEED_COUNT.max) : randInt(3, 6)
    const [width, height, size] = isCluster ? [SPREAD, 2.5, 1.25] : [3, 1.5, 1]
    this.seeds = Array.from({ length: count }, () => scatterSeed(width, height, size))
    this.hitRadius = isCluster ? HITBOX_RADIUS : 2.5
  }
}

function scatterSeed(width: number, height: number, size: number): Seed {
  const radius = randFloat(0.4, 0.65) * size
  const offset = new Vector3(randFloatSpread(width), randFloatSpread(height), randFloatSpread(width))
  const turn = new Quaternion().setFromEuler(new Euler(randAngle(), randAngle(), randAngle()))
  const shape = new Vector3(randFloat(0.5, 0.75), randFloat(0.4, 0.55), randFloat(0.5, 0.75)).multiplyScalar(radius)
  return {
    place: new Matrix4().compose(offset, turn, shape),
    shade: Math.random(),
    world: new Matrix4(),
    distance: 0,
  }
}

const randAngle = () => randFloat(0, Math.PI)
const randIn = ({ min, max }: { min: number; max: number }) => randFloat(min, max)
