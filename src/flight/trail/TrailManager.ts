import { MathUtils, type Object3D, Quaternion, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { TrailTube } from './TrailTube'

const { clamp, randFloat } = MathUtils

interface TrailSource {
  getInputState(): { movingBackward: boolean }
}

export interface TrailGeometry {
  radialSegments: number
  radiusScale: number
  wingRadiusRatio: number
  minPointSpacing: number
}

/**
 * The thin trails behind a flying bird: one below it and, with a tailwind, one at each wing. Every few seconds they
 * have a gap. While the bird brakes they shorten from their far end.
 */
export class TrailManager {
  playerTrail: TrailTube | null = null
  leftWingTrail: TrailTube | null = null
  rightWingTrail: TrailTube | null = null

  radialSegments = 3
  radiusScale = 1
  wingRadiusRatio = 1
  minPointSpacingSq = 0
  wingSpread = 4
  /** Size of the bird; the player's is 1. The trails begin further away from a larger one. */
  birdSize = 1
  /** Factor on the opacity of the trails. */
  strength = 1

  currentWindBoost = 0
  targetWindBoost = 0

  // Gaps in the trails. Times are seconds
  _isSputtering = false // whether the trails have a gap now
  _sputterClock = 0 // time since the last gap began or ended
  _nextSputterTime = randomWait()
  _sputterDuration = 0
  _lastSputterUpdate: number | null = null

  readonly #orientation = new Quaternion()
  readonly #side = new Vector3()
  readonly #point = new Vector3()
  readonly #wingPoint = new Vector3()

  constructor(
    readonly scene: Object3D,
    readonly maxTrailLength: number,
  ) {
    const { RADIAL_SEGMENTS, RADIUS_SCALE, WING_RADIUS_RATIO, MIN_POINT_SPACING } = GameConstants.TRAIL
    this.setGeometrySettings({
      radialSegments: RADIAL_SEGMENTS,
      radiusScale: RADIUS_SCALE,
      wingRadiusRatio: WING_RADIUS_RATIO,
      minPointSpacing: MIN_POINT_SPACING,
    })
  }

  get mainRadius(): number {
    return GameConstants.TRAIL.TUBE_RADIUS * this.radiusScale
  }

  get wingRadius(): number {
    return this.mainRadius * this.wingRadiusRatio
  }

  get opacity(): number {
    return GameConstants.TRAIL.OPACITY * this.strength
  }

  get wingTrailOpacity(): number {
    return this.currentWindBoost * this.opacity
  }

  createPlayerTrail(): void {
    this.dispose()
    this.playerTrail = new TrailTube(this.maxTrailLength, this.radialSegments, this.opacity)
    this.leftWingTrail = new TrailTube(this.maxTrailLength, this.radialSegments, 0)
    this.rightWingTrail = new TrailTube(this.maxTrailLength, this.radialSegments, 0)
    this.scene.add(this.playerTrail, this.leftWingTrail, this.rightWingTrail)
  }

  updatePlayerTrail(emitter: Object3D | null, source: TrailSource): void {
    const { playerTrail, leftWingTrail, rightWingTrail } = this
    if (!playerTrail || !leftWingTrail || !rightWingTrail || !emitter) return
    this.#sputter()
    this.currentWindBoost += 0.08 * (this.targetWindBoost - this.currentWindBoost)

    if (source.getInputState().movingBackward) {
      playerTrail.dropOldest()
      leftWingTrail.dropOldest()
      rightWingTrail.dropOldest()
    } else {
      const spread = this.wingSpread * this.birdSize
      this.#locate(emitter)
      this.#extend(playerTrail, this.#point)
      this.#extend(leftWingTrail, this.#wingPoint.copy(this.#point).addScaledVector(this.#side, -spread))
      this.#extend(rightWingTrail, this.#wingPoint.copy(this.#point).addScaledVector(this.#side, spread))
    }

    this.#show(playerTrail, this.mainRadius)
    this.#showWing(leftWingTrail)
    this.#showWing(rightWingTrail)
  }

  shouldAddPoint(points: readonly Vector3[], point: Vector3): boolean {
    const newest = points.at(-1)
    return !newest || newest.distanceToSquared(point) >= this.minPointSpacingSq
  }

  /**
   * Lets the wing trails show in a tailwind. `effect`: the speed that the wind adds; `maxEffect`: the most it can add.
   */
  setWindBoost(effect: number, maxEffect: number): void {
    this.targetWindBoost = Math.max(0, effect) / maxEffect
  }

  getGeometrySettings(): TrailGeometry {
    const { radialSegments, radiusScale, wingRadiusRatio, minPointSpacingSq } = this
    return { radialSegments, radiusScale, wingRadiusRatio, minPointSpacing: Math.sqrt(minPointSpacingSq) }
  }

  setGeometrySettings(settings: Partial<TrailGeometry> & { minPointSpacingSq?: number }): TrailGeometry {
    const { radialSegments, radiusScale, wingRadiusRatio, minPointSpacing, minPointSpacingSq } = settings
    if (isNumber(radialSegments)) this.radialSegments = Math.max(3, Math.round(radialSegments))
    if (isNumber(radiusScale)) this.radiusScale = clamp(radiusScale, 0.2, 2)
    if (isNumber(wingRadiusRatio)) this.wingRadiusRatio = clamp(wingRadiusRatio, 0.2, 1.5)
    if (isNumber(minPointSpacing)) this.minPointSpacingSq = Math.max(0, minPointSpacing) ** 2
    else if (isNumber(minPointSpacingSq)) this.minPointSpacingSq = Math.max(0, minPointSpacingSq)
    return this.getGeometrySettings()
  }

  setColor(color: number): void {
    for (const trail of [this.playerTrail, this.leftWingTrail, this.rightWingTrail]) trail?.material.color.set(color)
  }

  clear(): void {
    this.playerTrail?.empty()
    this.leftWingTrail?.empty()
    this.rightWingTrail?.empty()
  }

  dispose(): void {
    this.playerTrail?.dispose()
    this.leftWingTrail?.dispose()
    this.rightWingTrail?.dispose()
    this.playerTrail = this.leftWingTrail = this.rightWingTrail = null
  }

  /** Finds the point behind and below the drawn bird where its trail begins, and the direction of its wings. */
  #locate(emitter: Object3D): void {
    const { Y_OFFSET, BACKWARD_OFFSET } = GameConstants.TRAIL
    const bird = emitter.children[0] ?? emitter
    bird.getWorldQuaternion(this.#orientation)
    bird.getWorldPosition(this.#wingPoint)
    this.#side.set(1, 0, 0).applyQuaternion(this.#orientation)
    this.#point
      .set(0, Y_OFFSET, -BACKWARD_OFFSET)
      .multiplyScalar(this.birdSize)
      .applyQuaternion(this.#orientation)
      .add(this.#wingPoint)
  }

  #extend(trail: TrailTube, point: Vector3): void {
    if (this.shouldAddPoint(trail.points, point)) trail.addPoint(point, this._isSputtering)
  }

  #show(trail: TrailTube, radius: number): void {
    trail.visible = trail.points.length >= 2
    if (trail.changed) trail.refill(radius, this.radialSegments)
    trail.changed = false
  }

  #showWing(trail: TrailTube): void {
    trail.material.opacity = this.wingTrailOpacity
    if (this.wingTrailOpacity > 0.01) this.#show(trail, this.wingRadius)
    else trail.visible = false
  }

  /** Begins and ends the gaps in the trails. They follow real time, however often the trails are updated. */
  #sputter(): void {
    const now = performance.now() / 1000
    this._sputterClock += Math.min(now - (this._lastSputterUpdate ?? now), 0.1)
    this._lastSputterUpdate = now
    if (this._sputterClock < (this._isSputtering ? this._sputterDuration : this._nextSputterTime)) return
    this._isSputtering = !this._isSputtering
    this._sputterClock = 0
    if (this._isSputtering) this._sputterDuration = randomGap()
    else this._nextSputterTime = randomWait()
  }
}

function isNumber(value: number | undefined): value is number {
  return Number.isFinite(value)
}

function randomWait(): number {
  return randFloat(GameConstants.TRAIL.SPUTTER_MIN_INTERVAL, GameConstants.TRAIL.SPUTTER_MAX_INTERVAL)
}

function randomGap(): number {
  return randFloat(GameConstants.TRAIL.SPUTTER_MIN_DURATION, GameConstants.TRAIL.SPUTTER_MAX_DURATION)
}
