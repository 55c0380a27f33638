import type { Vec3 } from '@/core/cities/values'
import { ClueGenerator } from '../clues/ClueGenerator'
import { FlockState, type PigeonManagerOptions } from './FlockState'
import { updatePigeons } from './flocking'
import { handlePigeonHit, handleSoulmateFound, markSoulmateFound } from './hits'
import { type Flat, type Pigeon, PigeonLook } from './Pigeon'
import { createPigeons, createSoulmate } from './populate'
import { processPendingHitWork } from './replies'
import { followServer, takeServerState } from './soulmateSync'

/** Manages the pigeons of the city, the soulmate among them: how they fly, what hits them, what they answer. */
export class PigeonManager extends FlockState {
  constructor(options: PigeonManagerOptions) {
    super(options)
    ClueGenerator.resetDistanceHistory()
  }

  setDeltaTime(dt: number): void {
    this.deltaTime = dt
  }

  setElapsedTime(seconds: number): void {
    this.elapsedTime = seconds
  }

  createPigeonsForGridSection(gx: number, gz: number): void {
    createPigeons(this, gx, gz)
  }

  createSoulmatePigeon(gx: number, gz: number): Pigeon {
    return createSoulmate(this, gx, gz)
  }

  /** Moves all pigeons. Call once per frame. */
  updatePigeons(): void {
    updatePigeons(this)
  }

  /** Forgets how far a dive has carried the pigeons up, without moving them. */
  resetSwoopFollow(): void {
    this.swoopFollowOffset = this._prevSwoopFollow = 0
  }

  /** Sets the size of the pigeons: smaller while the camera is close to the player's bird. */
  setProximityScale(scale: number): void {
    this.sceneSettings.proximityScale = scale
  }

  handlePigeonHit(pigeon: Pigeon, gridKey: string): void {
    handlePigeonHit(this, pigeon, gridKey)
  }

  /** Colours a pigeon as hit, for a hit by another player. */
  applyHitMaterial(pigeon: Pigeon): void {
    pigeon.userData.look = PigeonLook.hit
  }

  processPendingHitWork(): void {
    processPendingHitWork(this)
  }

  handleSoulmateFound(): void {
    handleSoulmateFound(this)
  }

  markForwardKeyUsed(): void {
    this._hasUsedForwardKey = true
  }

  updateSoulmateFromServer(position: Vec3, velocity: Partial<Flat> | undefined, seq: number): void {
    if (this.chosenPigeon) takeServerState(this.chosenPigeon.userData, position, velocity, seq)
  }

  interpolateSoulmate(dt: number): void {
    if (this.chosenPigeon) followServer(this.chosenPigeon, dt)
  }

  /** Marks the soulmate as found, by any player. */
  markSoulmateFoundVisual(): void {
    markSoulmateFound(this)
  }

  dispose(): void {
    this._pendingHitWork.length = 0
    this._pendingReplyText.length = 0
    this.onSoulmateFound = this.getClosestRemotePlayerGrid = null
  }
}
