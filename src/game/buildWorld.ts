import { isMobile } from '@/core/device/DevicePerformance'
import { InputHandler } from '@/flight/input/InputHandler'
import { PlayerManager } from '@/flight/PlayerManager'
import { BuildingShadowMap } from '@/render/BuildingShadowMap'
import { CityGrid } from '@/world/CityGrid'
import { applyCameraPreset } from './cameraPreset'
import type { GameContext } from './context'
import type { GameModels, GameWorld } from './GameWorld'
import { createCamera, createRenderer, createScene } from './scene/SceneSetup'

/**
 * Makes all that flies, stands and shines in one game. What is kept in `mine` is disposed at its end, the last first. A
 * new manager is one line: `world.fogManager = mine.keep(new FogManager(scene))`.
 */
export async function buildWorld(game: GameContext, models: GameModels): Promise<GameWorld> {
  const { store, pause, controls, belongings: mine } = game
  const scene = createScene()
  const camera = createCamera()
  const renderer = createRenderer()
  mine.onDispose(() => {
    renderer.dispose()
    renderer.forceContextLoss() // a browser allows few contexts, and collects them late
    renderer.domElement.remove()
  })

  const inputHandler = mine.keep(new InputHandler())
  inputHandler.setHandlers({ onPause: pause.toggle })
  inputHandler.registerEventListenersWithState(() => controls.gameState)

  const cityGrid = mine.keep(new CityGrid(scene, camera, store.cityGridConfig))
  await cityGrid.initialize()
  const buildingShadowMap = mine.keep(new BuildingShadowMap(renderer))
  cityGrid.buildingShadowMap = buildingShadowMap
  cityGrid.shaderManager?.setShadowMap(buildingShadowMap)

  const playerManager = new PlayerManager(scene, camera, store, store.worldConfig, { cityGrid })
  playerManager.setPlayerModel(models.player?.scene ?? null, models.player?.animations)
  await playerManager.createPlayer(store.player)
  playerManager.setInputHandler(inputHandler)
  if (playerManager.cameraController) {
    applyCameraPreset(playerManager.cameraController, isMobile() && innerWidth < innerHeight)
    playerManager.cameraController.snapToTarget()
  }

  const world: GameWorld = {
    scene,
    camera,
    renderer,
    models,
    inputHandler,
    cityGrid,
    buildingShadowMap,
    playerManager,
    allActivePigeons: [],
  }
  return world
}
