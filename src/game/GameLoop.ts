import { Frustum, Matrix4, Vector3 } from 'three'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GameContext } from './context'
import type { GameWorld } from './GameWorld'

/** What a frame may leave out. */
export const defaultToggles = () => ({
  enableFog: true,
  enableFlocking: true,
  enableNPCAnimations: true,
  enablePickupAnimations: true,
  enableCityShaderUpdates: true,
  enableCooEffects: true,
  enableEdgeBarrier: true,
  enableHtmlTextUpdates: true,
  enablePlayerTrail: true,
  /** A paused game draws one frame in thirty. */
  enablePausedRenderSkip: isMobile(),
})
export type LoopToggles = ReturnType<typeof defaultToggles>

/** One animation frame drives the game. Its order is here: what the bird does first, then the air around it, then the picture. */
export class GameLoop {
  isRunning = false
  /** Everything goes on, but nothing is drawn. */
  contextLost = false
  readonly performanceToggles = defaultToggles()

  readonly #frustum = new Frustum()
  readonly #matrix = new Matrix4()
  readonly #facing = new Vector3()
  #request = 0 // of the next animation frame
  #frame = 0
  #pausedFrames = 0

  constructor(readonly game: GameContext) {}

  /** Once the world is there. */
  start(): void {
    if (this.isRunning) return
    this.isRunning = true
    this.animate()
  }

  stop(): void {
    this.isRunning = false
    cancelAnimationFrame(this.#request)
  }

  setPerformanceToggles(toggles: Partial<LoopToggles>): void {
    Object.assign(this.performanceToggles, toggles)
  }

  /** An error ends its frame, not the game: the next one is ordered first. */
  readonly animate = (): void => {
    const { game } = this
    const { world } = game
    if (!this.isRunning || !world) return
    this.#request = requestAnimationFrame(this.animate)
    world.statsManager?.begin()
    game.clock.update()
    game.controls.update()
    const { isPaused } = game.store
    if (!isPaused) this.#fly(world, game.clock.deltaTime)
    this.#frame++
    if (this.#frame % 2 === 0) this.#lookAround(world)
    if (this.#frame % 10 === 0) this.#streamCity(world)
    if (this.#isDrawn(isPaused)) this.#draw(world)
    world.statsManager?.end()
  }

  #fly(world: GameWorld, dt: number): void {
    const { game, performanceToggles: on } = this
    const { camera, playerManager, pigeonManager, animationManager, cityGrid, scene } = world
    const { playerObject } = playerManager
    const { elapsedTime } = game.clock

    game.flight.update(world)
    game.flight.updateCamera(world)
    this.#frustum.setFromProjectionMatrix(
      this.#matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    )

    if (on.enableFlocking && pigeonManager) {
      pigeonManager.setDeltaTime(dt)
      pigeonManager.setElapsedTime(elapsedTime)
      pigeonManager.updatePigeons()
    }
    pigeonManager?.processPendingHitWork()
    if (on.enableNPCAnimations && animationManager) {
      animationManager.setElapsedTime(elapsedTime)
      animationManager.setCameraFrustum(this.#frustum)
      animationManager.updateNPCAnimations(world.allActivePigeons)
    }

    if (on.enablePickupAnimations) {
      world.pickupManager?.updatePickups(dt, playerObject?.position ?? null, playerObject?.userData.mouseHeightOffset)
      world.pickupEffectManager?.update(dt)
      world.landmarkEffectManager?.update(dt)
      world.featherClueManager?.update(dt, playerObject)
    }
    playerManager.updateAnimations()

    const wind = playerManager.getWindInfo()
    if (on.enableFog) world.fogManager?.update(camera, dt, wind, cityGrid._swoopOffset)
    const fogColor = scene.fog?.color ?? null
    world.stars?.update(camera.position, dt, fogColor)
    if (fogColor) world.materialManager?.updateFogColor(fogColor)
    world.planeTrails?.update(camera.position, dt, fogColor)
    if (on.enableCityShaderUpdates) cityGrid.updateShaderTime(dt)
    if (playerObject) {
      const { x, y, z } = playerObject.position
      cityGrid.windsockManager?.setPlayerPosition(x, y, z)
    }
    cityGrid.windsockManager?.update()
    if (playerObject && wind) {
      world.headwindEffectManager?.setHeadwindIntensity(wind.headwindIntensity)
      world.headwindEffectManager?.update(dt, playerObject.position, playerObject.rotation.y, wind.angle)
    }

    if (on.enableCooEffects && playerObject) world.cooEffectManager?.updateCooEffect(playerObject, dt, camera, 1)
    if (on.enableEdgeBarrier) world.edgeBarrier?.update(dt)
  }

  /** Every second frame, paused or not. */
  #lookAround(world: GameWorld): void {
    const { playerObject } = world.playerManager
    if (playerObject) world.pickupManager?.checkPickupCollision(playerObject)
    world.gridSectionManager?.checkPigeonGridSectionTransition()
    if (this.performanceToggles.enablePlayerTrail) this.game.flight.updateTrail(world)
    const { streetLabels } = world.cityGrid
    if (!streetLabels) return
    streetLabels.update(world.camera.position, this.#frustum)
    if (!playerObject) return
    streetLabels.checkPlayerArea(playerObject.position)
    streetLabels.checkPlayerLandmarks(playerObject.position)
  }

  /** Every tenth frame, paused or not. */
  #streamCity({ cityGrid, playerManager }: GameWorld): void {
    const bird = playerManager.playerObject
    if (bird) cityGrid.updateWithFacingDirection(bird.position, bird.getWorldDirection(this.#facing))
  }

  #isDrawn(isPaused: boolean): boolean {
    if (this.contextLost || this.game.view.sceneFadeOpacity === 1) return false
    const isSkipping = isPaused && this.performanceToggles.enablePausedRenderSkip
    this.#pausedFrames = isSkipping ? this.#pausedFrames + 1 : 0
    return !isSkipping || this.#pausedFrames % 30 === 1
  }

  #draw({ postProcessingManager, renderer, scene, camera }: GameWorld): void {
    if (postProcessingManager) postProcessingManager.render()
    else renderer.render(scene, camera)
  }
}
