import type { Vec3 } from '@/core/cities/values'
import { gameEvents } from '@/core/EventBus'
import { GameConstants } from '@/core/GameConstants'
import { playBirdseedSound } from '@/state/audio/AudioManager'
import type { GridPoint } from '@/state/state'
import type { GameContext } from '../context'
import type { CooCallback, CooEffect } from '../coo/CooEffect'
import { findPlayer, nearestPlayer, standInFor } from '../coo/otherPlayers'
import type { GameWorld } from '../GameWorld'
import type { GridSection } from '../sections/GridSectionManager'
import type { Pickup } from '../seeds/Pickup'
import { wait } from '../waits'

/** Interval at which a coo looks for pigeons to hit, in seconds of the coo. */
const SAMPLE_SECONDS = 1 / 30
/** Number of pigeons that one coo must hit for a streak. */
const STREAK = 10
const STREAK_SHOWN_MS = 1200

export interface Cooing {
  /** Starts a coo. False if there can be none now. */
  startCooing(): boolean
  readonly checkCooCollisions: CooCallback
  onCooAnimationEnd(): void
  /** Call when seeds have been collected: they make the next coo stronger. */
  handlePickupCollected(pickup: Pickup): void
  /** Shows that another player has hit a pigeon of this section at `place`. */
  applyLiveHit(section: Pick<GridSection, 'pigeons'>, place: Vec3): void
  /** Section of the nearest other player; null if there is none. */
  getClosestRemotePlayerGrid(): GridPoint | null
}

/** Handles the player's coos, the pigeons that they hit, streaks, and the seeds that make coos stronger. */
export function useCooing(game: GameContext): Cooing {
  const { store, view, options, leaving } = game
  let coos = 0
  let lastSample = Number.NEGATIVE_INFINITY

  function startCooing(): boolean {
    const { cooEffectManager, playerManager } = game.world ?? {}
    const bird = playerManager?.playerObject
    if (!cooEffectManager || !bird || cooEffectManager.cooEffect.isAnimating) return false
    coos++
    lastSample = Number.NEGATIVE_INFINITY
    view.currentCooHitCount = 0
    view.streakVisible = view.isNewRecord = false
    cooEffectManager.startCooing(bird, view.cooRadius, checkCooCollisions)
    game.autopilot.noteOwnCoo()
    game.tutorial.onPlayerCooed()
    if (options.isMultiplayer) gameEvents.emit('playerCoo', { position: bird.position.clone(), radius: view.cooRadius })
    return true
  }

  function checkCooCollisions(coo: CooEffect): void {
    if (!game.world || view.isPerched || coo.animationTime - lastSample < SAMPLE_SECONDS) return
    lastSample = coo.animationTime
    const { allActivePigeons, pigeonManager } = game.world
    for (const pigeon of allActivePigeons) {
      if (pigeon.userData.isHit || !coo.reaches(pigeon.position)) continue
      pigeonManager.handlePigeonHit(pigeon, pigeon.userData.gridKey)
      countHit()
    }
    if (options.gameMode === 'findEachOther') lookForPlayers(coo, game.world)
  }

  /** Reports another player in reach of the coo, again and again: the host decides whether that player is found. */
  function lookForPlayers(coo: CooEffect, { playerManager, remotePlayerManager }: GameWorld) {
    const bird = playerManager.playerObject
    if (!bird || !remotePlayerManager) return
    const targetPlayerId = findPlayer(coo, bird.position, remotePlayerManager.remotePlayers)
    if (targetPlayerId) gameEvents.emit('playerFoundLocal', { targetPlayerId, position: coo.position.clone() })
  }

  function countHit() {
    const hits = ++view.currentCooHitCount
    if (hits >= STREAK && !view.gamificationHidden) view.streakVisible = true
    if (hits <= store.sessionBestStreak) return
    if (hits > store.bestStreak) view.isNewRecord = true
    store.updateBestStreak(hits)
  }

  async function onCooAnimationEnd() {
    const ended = coos
    await wait(STREAK_SHOWN_MS, leaving)
    if (ended === coos) view.streakVisible = false
  }

  function handlePickupCollected({ isCluster, position }: Pickup) {
    const { COO, PICKUP } = GameConstants
    playBirdseedSound()
    game.world?.seedBursts.triggerEffect(position, isCluster ? PICKUP.CLUSTER.EFFECT_SCALE : 1)
    view.cooRadius = Math.min(
      COO.MAX_RADIUS,
      view.cooRadius + (isCluster ? PICKUP.CLUSTER.COO_BOOST : COO.BOOST_AMOUNT),
    )
  }

  function applyLiveHit({ pigeons }: Pick<GridSection, 'pigeons'>, place: Vec3) {
    const { camera, pigeonManager } = game.world ?? {}
    const pigeon = camera && standInFor(place, pigeons, camera.position)
    if (!pigeon) return
    pigeon.position.copy(place)
    pigeon.userData.isHit = true
    pigeonManager?.applyHitMaterial(pigeon)
  }

  function getClosestRemotePlayerGrid(): GridPoint | null {
    const { playerManager, remotePlayerManager } = game.world ?? {}
    const bird = playerManager?.playerObject
    const player = bird && remotePlayerManager && nearestPlayer(bird.position, remotePlayerManager.remotePlayers)
    if (!player) return null
    const { pointWidth, pointHeight } = store.worldConfig.grid
    return { x: Math.floor(player.x / pointWidth), z: Math.floor(player.z / pointHeight) }
  }

  return {
    startCooing,
    checkCooCollisions,
    onCooAnimationEnd,
    handlePickupCollected,
    applyLiveHit,
    getClosestRemotePlayerGrid,
  }
}
