import { MathUtils, Object3D } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { sectionKey } from '@/core/tileMaths'

const { randFloat, randInt } = MathUtils

/** Colouring of a pigeon. */
export const PigeonLook = { plain: 0, hit: 1, foundSoulmate: 2 } as const
export type PigeonLook = (typeof PigeonLook)[keyof typeof PigeonLook]

export type FormationMode = 'v-formation' | 'circling'

/** A point or direction in the ground plane. */
export interface Flat {
  x: number
  z: number
}

/** In world units, seconds and radians. Every pigeon has every field, which keeps loops over thousands of them fast. */
export interface PigeonState {
  /** The pigeon has been hit by a coo. */
  isHit: boolean
  hitId: string | null
  readonly isSoulmate: boolean
  /** The pigeon is in `allActivePigeons`. Check it before you use a pigeon that you have kept for a while. */
  isActive: boolean

  look: PigeonLook
  /** Rhythm of the wings: 0, 1 or 2. */
  readonly materialVariant: number
  /** Phase of the wing beat. */
  readonly wingPhase: number
  /** How much the pigeon glides between wing beats, 0 to 1. */
  readonly glide: number

  /** Section in which the pigeon lives, wherever it flies. */
  readonly gridKey: string
  readonly gridX: number
  readonly gridZ: number

  speed: number
  /** Speed to which `speed` is eased. */
  targetSpeed: number
  /** Height above the ground. */
  baseHeight: number
  /** Height of the ground below, smoothed. */
  smoothedTerrainHeight: number
  /** Direction of flight that belongs to `rotation.y`, as of the last step. */
  readonly heading: Flat
  turnVelocity: number
  bank: number
  /** Value of `rotation.y` to which the pigeon wants to turn; null for none. */
  targetRotation: number | null
  /** Time since the pigeon last chose a direction. */
  rotationTime: number
  /** Time after which the pigeon chooses the next direction. */
  nextRotationTime: number

  /** The pigeon has given a clue and flies slowly for a while. */
  isClueSlowed: boolean
  /** `targetSpeed` from before the clue, restored afterwards. */
  originalTargetSpeed: number

  /** The pigeon follows others and joins their formations. */
  readonly isFlocker: boolean
  /** The pigeon may start a formation. */
  readonly isFlockLeader: boolean
  flockTarget: Pigeon | null
  /** Other pigeons around this one, the nearest first. */
  readonly neighbors: Pigeon[]
  /** Pull of the neighbours and of the home section, see `feelFlock`. */
  readonly flockForce: Flat

  formationMode: FormationMode | null
  /** Leader of the pigeon's formation; null for the leader itself. */
  formationLeader: Pigeon | null
  formationSlot: number
  /** Position of the slot as seen by the leader: x to its left, z ahead. */
  readonly formationOffset: Flat
  readonly formationFollowers: Pigeon[]
  formationTimer: number
  formationDuration: number

  /** Position of the soulmate as reported by the host of a game with others. */
  serverTarget: { x: number; y: number; z: number } | null
  serverVelocity: Flat | null
  serverSeq: number
}

/**
 * A pigeon of the city. It faces its own +z, turns about y and banks about z. `Flock` draws it: it is never added to
 * the scene.
 */
export class Pigeon extends Object3D {
  declare userData: PigeonState

  constructor(gridX: number, gridZ: number, isSoulmate = false) {
    super()
    this.rotation._onChange(() => {}) // skips the unused quaternion, whose updates take longer than the whole flight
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
