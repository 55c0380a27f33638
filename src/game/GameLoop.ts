import { Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { presentedSpeed, shakeCamera } from './air/cameraShake'
import { setFogMood } from './air/fogMood'
import { hearWind } from './air/windRush'
import { recordSoulmateDistance } from './clues/soulmateDistance'
import type { GameContext } from './context'
import type { GameWorld } from './GameWorld'
import { updateHtmlTexts } from './texts/HtmlTextRenderer'
import { defaultToggles } from './toggles'

/**
 * Updates and draws the game, once per animation frame. The order is: clock, input, bird, camera, pigeons, seeds, air,
 * city, coo, texts; in every second frame sections and trail, in every tenth the tiles; then the picture.
 *
 * To add a manager, add one line in `buildWorld`, one in `GameWorld` and one here, at its place in that order. `#fly`
 * and the steps that it calls don't run while the game is paused; `#lookAround`, in every second frame, always does.
 */
export class GameLoop {
  isRunning = false
  /** Stops only the drawing; the rest of the game goes on. */
  contextLost = false
  readonly on = defaultToggles()

  readonly #facing = new Vector3()
  #request = 0 // id of the next animation frame
  #frame = 0
  #pausedFrames = 0
  #shakePhase = 0

  constructor(readonly game: GameContext) {}

  /** Starts the loop. The world must be complete. */
  start(): void {
    if (this.isRunning) return
    this.isRunning = true
    this.animate()
  }

  stop(): void {
    this.isRunning = false
    cancelAnimationFrame(this.#request)
  }

  /** Runs one frame. It requests the next one first, so that an error ends only its frame and not the game. */
  readonly animate = (): void => {
    const { game } = this
    const { world } = game
    if (!this.isRunning || !world) return
    this.#request = requestAnimationFrame(this.animate)
    world.statsManager?.begin()
    this.update(world)
    if (this.#isDrawn()) this.draw(world)
    world.statsManager?.end()
  }

  /** Updates everything except the picture. */
  update(world: GameWorld): void {
    const { clock, controls, store } = this.game
    clock.update()
    controls.update(world)
    if (!store.isPaused) this.#fly(world, clock.deltaTime)
    this.game.multiplayer.update(world, clock.deltaTime)
    this.#frame++
    if (this.#frame % 2 === 0) this.#lookAround(world)
    if (this.#frame % 10 === 0) this.#streamCity(world)
  }

  #fly(world: GameWorld, dt: number): void {
    const { flight, clock, store, view } = this.game
    const { camera, playerManager, cityGrid, gridSectionManager, fogManager } = world
    flight.update(world, dt)
    flight.updateCamera(world, dt)
    if (!view.isPerched) this.#shakePhase = shakeCamera(camera, playerManager, this.#shakePhase, dt)
    this.#movePigeons(world, dt, clock.elapsedTime)
    this.game.dove.update(world, dt)
    if (this.on.enablePickupAnimations) this.#moveSeeds(world, dt)
    playerManager.updateAnimations()
    const soulmate = gridSectionManager.chosenPigeon?.position
    recordSoulmateDistance(store, soulmate)
    setFogMood(fogManager, store, soulmate)
    this.#moveAir(world, dt)
    if (this.on.enableCityShaderUpdates) cityGrid.updateShaderTime(dt, playerManager.playerObject?.position)
    if (this.on.enableCooEffects) this.#spreadCoo(world, dt)
    if (this.on.enableHtmlTextUpdates) updateHtmlTexts(world.activeHtmlTexts, camera, dt)
  }

  #movePigeons({ pigeonManager, flock, camera, allActivePigeons }: GameWorld, dt: number, time: number): void {
    if (this.on.enableFlocking) {
      pigeonManager.setDeltaTime(dt)
      pigeonManager.setElapsedTime(time)
      pigeonManager.updatePigeons()
    }
    pigeonManager.processPendingHitWork()
    if (this.on.enableNPCAnimations) flock.setElapsedTime(time)
    flock.show(allActivePigeons, camera)
  }

  #moveSeeds(world: GameWorld, dt: number): void {
    const { playerObject } = world.playerManager
    world.pickupManager.updatePickups(dt, playerObject?.position ?? null, playerObject?.userData.mouseHeightOffset)
    world.seedBursts.update(dt)
    this.game.feather.offer(world)
    if (playerObject) world.featherClue.update(dt, playerObject.position)
  }

  #moveAir(world: GameWorld, dt: number): void {
    const { scene, camera, playerManager, cityGrid } = world
    const bird = playerManager.playerObject
    const wind = playerManager.getWindInfo()
    const lift = cityGrid._swoopOffset
    if (this.on.enableFog) world.fogManager.update(camera, dt, wind, lift)
    world.dust.update(camera.position, dt)
    if (bird) world.volumetricClouds.update(bird.position, dt, wind, lift)
    world.stars.update(dt)
    world.planeTrails.update(dt)
    world.ambientParticles.update(dt, lift)
    world.edgeBarrier.update(camera.position, dt, lift)
    if (scene.fog) world.materialManager.updateFogColor(scene.fog.color)
    if (!bird) return
    hearWind(this.game.view.isPerched ? 0 : presentedSpeed(bird))
    world.headwind.setHeadwindIntensity(wind?.headwindIntensity ?? 0)
    world.headwind.update(dt, bird.position, bird.rotation.y, wind?.angle ?? 0)
  }

  #spreadCoo({ cooEffectManager, playerManager: { playerObject }, camera }: GameWorld, dt: number): void {
    if (!playerObject) return
    const { cooing } = this.game
    const wasCooing = cooEffectManager.cooEffect.isAnimating
    cooEffectManager.updateCooEffect(playerObject, dt, camera, cooing.checkCooCollisions)
    if (wasCooing && !cooEffectManager.cooEffect.isAnimating) cooing.onCooAnimationEnd()
  }

  /** Updates collected seeds, sections, labels and trail. Runs in every second frame, even while the game is paused. */
  #lookAround(world: GameWorld): void {
    const { flight, view, store, clock } = this.game
    const { playerObject } = world.playerManager
    if (playerObject) world.pickupManager.checkPickupCollision(playerObject)
    world.gridSectionManager.checkPigeonGridSectionTransition()
    const { streetLabels } = world.cityGrid
    streetLabels?.update(world.camera.position)
    if (playerObject) streetLabels?.checkPlayerArea(playerObject.position)
    if (playerObject) streetLabels?.checkPlayerLandmarks(playerObject.position)
    if (this.on.enablePlayerTrail) flight.updateTrail(world)
    if (!store.isPaused) {
      const { BASE_RADIUS, DECAY_RATE } = GameConstants.COO
      view.cooRadius = Math.max(BASE_RADIUS, view.cooRadius - DECAY_RATE * clock.deltaTime)
    }
  }

  /** Loads and unloads tiles around the bird, in every tenth frame, even while the game is paused. */
  #streamCity({ cityGrid, playerManager: { playerObject } }: GameWorld): void {
    if (!playerObject) return
    cityGrid.updateWithFacingDirection(playerObject.position, playerObject.getWorldDirection(this.#facing))
  }

  #isDrawn(): boolean {
    const { store, view, intro } = this.game
    if (this.contextLost || (view.sceneFadeOpacity === 1 && !intro.renderer)) return false
    const isResting = store.isPaused && this.on.enablePausedRenderSkip
    this.#pausedFrames = isResting ? this.#pausedFrames + 1 : 0
    return !isResting || this.#pausedFrames % 30 === 1
  }

  draw(world: GameWorld): void {
    const { intro } = this.game
    if (intro.renderer) intro.draw(world)
    else world.postProcessingManager.render()
  }
}
