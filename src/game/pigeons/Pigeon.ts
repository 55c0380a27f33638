import { MathUtils, Object3D } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { sectionKey } from '@/core/tileMaths'

const { randFloat, randInt } = MathUtils

/** What a pigeon is coloured like. */
export const PigeonLook = { plain: 0, hit: 1, foundSoulmate: 2 } as const
export type PigeonLook = (typeof PigeonLook)[keyof typeof PigeonLook]

export type FormationMode = 'v-formation' | 'circling'

/** In the ground plane. */
export interface Flat {
  x: number
  z: number
}

/** Units and seconds, angles in radians. Every pigeon has every field: the loops over thousands of them stay fast. */
export interface PigeonState {
  /** Cooed at. */
  isHit: boolean
  hitId: string | null
  readonly isSoulmate: boolean
  /** In the sky, that is in `allActivePigeons`. Ask it before you use a pigeon that you have kept for a while. */
  isActive: boolean

  look: PigeonLook
  /** Rhythm of its wings: 0 to 2. */
  readonly materialVariant: number
  /** Where in the beat they are. */
  readonly wingPhase: number
  /** 0 to 1: how much it likes to rest them. */
  readonly glide: number

  /** The section it lives in, wherever it flies. */
  readonly gridKey: string
  readonly gridX: number
  readonly gridZ: number

  speed: number
  /** `speed` eases towards it. */
  targetSpeed: number
  /** Height above the ground. */
  baseHeight: number
  /** Of the ground below. */
  smoothedTerrainHeight: number
  /** The direction of `rotation.y`, as of the last step. */
  readonly heading: Flat
  turnVelocity: number
  bank: number
  /** Where it wants to head, if anywhere. */
  targetRotation: number | null
  /** Since it last chose a direction, and after how long it chooses again. */
  rotationTime: number
  nextRotationTime: number

  /** Gave a clue, and flies slowly for a while; then at `originalTargetSpeed` again. */
  isClueSlowed: boolean
  originalTargetSpeed: number

  /** Follows others, and joins their formations. */
  readonly isFlocker: boolean
  /** May gather others in a formation. */
  readonly isFlockLeader: boolean
  flockTarget: Pigeon | null
  /** Those around it, the nearest first. */
  readonly neighbors: Pigeon[]
  /** Away from the nearest, along with the rest, towards their middle. */
  readonly flockForce: Flat

  formationMode: FormationMode | null
  /** Null for the leader itself. */
  formationLeader: Pigeon | null
  formationSlot: number
  /** The slot, as seen by the leader: x to its left, z ahead. */
  readonly formationOffset: Flat
  readonly formationFollowers: Pigeon[]
  formationTimer: number
  formationDuration: number

  /** Where the host of a network game says the soulmate is. */
  serverTarget: { x: number; y: number; z: number } | null
  serverVelocity: Flat | null
  serverSeq: number
}

/**
 * A pigeon of the city. It faces its own +z, turns about y and banks about z. It is drawn by the `Flock` and never stands
 * in the scene.
 */
export class Pigeon extends Object3D {
  declare userData: PigeonState

  constructor(gridX: number, gridZ: number, isSoulmate = false) {
    super()
    this.rotation._onChange(() => {}) // a quaternion that nobody reads would take longer than the whole flight
    const { HEIGHT_RANGE, FLOCKER_PERCENTAGE, LEADER_PERCENTAGE } = GameConstants.PIGEON
    this.userData = {
      isHit: false,
      hitId: null,
      isSoulmate,
      isActive: false,
      look: PigeonLook.plain,
      materialVariant: randInt(0, 2),
      wingPhase: randFloat(0, 2 * Math.PI),
      glide: Math.random() < 0.4 ? randFloat(0.3, 0.8) : 0,
      gridKey: sectionKey(gridX, gridZ),
      gridX,
      gridZ,
      speed: randomSpeed(isSoulmate),
      targetSpeed: randomSpeed(isSoulmate),
      baseHeight: randFloat(HEIGHT_RANGE.min, HEIGHT_RANGE.max),
      smoothedTerrainHeight: 0,
      heading: { x: 0, z: 1 },
      turnVelocity: 0,
      bank: 0,
      targetRotation: null,
      rotationTime: 0,
      nextRotationTime: randFloat(2, 7),
      isClueSlowed: false,
      originalTargetSpeed: 0,
      isFlocker: !isSoulmate && Math.random() < FLOCKER_PERCENTAGE,
      isFlockLeader: !isSoulmate && Math.random() < LEADER_PERCENTAGE,
      flockTarget: null,
      neighbors: [],
      flockForce: { x: 0, z: 0 },
      formationMode: null,
      formationLeader: null,
      formationSlot: -1,
      formationOffset: { x: 0, z: 0 },
      formationFollowers: [],
      formationTimer: 0,
      formationDuration: 0,
      serverTarget: null,
      serverVelocity: null,
      serverSeq: 0,
    }
  }

  override updateMatrix(): void {
    this.matrix.makeRotationFromEuler(this.rotation).scale(this.scale).setPosition(this.position)
    this.matrixWorldNeedsUpdate = true
  }
}

export function randomSpeed(isSoulmate: boolean): number {
  const { SPEED_RANGE, SOULMATE_SPEED_RANGE } = GameConstants.PIGEON
  const { min, max } = isSoulmate ? SOULMATE_SPEED_RANGE : SPEED_RANGE
  return randFloat(min, max)
}
