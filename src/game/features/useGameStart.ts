import { Vector3 } from 'three'
import { onMounted } from 'vue'
import { startAmbientLoop, startSoundtrack } from '@/state/audio/AudioManager'
import { requestKeepAwake } from '@/state/feedback/keepAwake'
import { buildWorld } from '../buildWorld'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'
import { loadModels } from '../loadModels'
import { wait } from '../waits'

/** The bird takes off when the tiles around it are there, or after this time. */
const LONGEST_TILE_WAIT_MS = 12_000
export const SCENE_FADE_MS = 800

export interface GameStart {
  /** From a chosen city to a world in which one can fly. False when the player has left meanwhile. */
  startGame(): Promise<boolean>
  enterPlay(): void
}

export function useGameStart(game: GameContext): GameStart {
  const { store, view, options, leaving, belongings } = game

  async function startGame(): Promise<boolean> {
    store.initializeWorldConfig()
    const models = await loadModels()
    if (leaving.aborted) return false
    const world = await buildWorld(game, models)
    if (leaving.aborted) {
      belongings.dispose() // what was made after the game had ended
      return false
    }
    world.renderer.domElement.className = 'world-canvas'
    document.getElementById('pigeon-game-container')?.append(world.renderer.domElement)
    game.world = world
    game.loop.start()
    await waitForFirstTiles(world)
    if (leaving.aborted) return false
    await compileShaders(world)
    if (leaving.aborted) return false
    void fadeSceneIn()
    return true
  }

  async function waitForFirstTiles({ cityGrid, playerManager }: GameWorld): Promise<void> {
    const bird = playerManager.playerObject
    if (!bird) return
    cityGrid.updateWithFacingDirection(bird.position, bird.getWorldDirection(new Vector3()))
    const tiles = cityGrid.gridSections.size
    if (tiles > 0) await Promise.race([cityGrid.waitForInitialTiles(tiles), wait(LONGEST_TILE_WAIT_MS, leaving)])
    cityGrid.initialTilesReadyFired = true
  }

  async function compileShaders({ renderer, scene, camera }: GameWorld): Promise<void> {
    try {
      await renderer.compileAsync(scene, camera)
    } catch (error) {
      console.warn('[Shader] compile failed, falling back to lazy compile:', error)
    }
  }

  async function fadeSceneIn(): Promise<void> {
    view.sceneFadeOpacity = 0
    await wait(SCENE_FADE_MS + 50, leaving)
    view.showSceneFade = false
  }

  function enterPlay(): void {
    game.world?.playerManager.cameraController?.snapToTarget()
    view.showInstructions = false
    view.gameplayActive = true
    game.clock.resync()
    store.unpauseGame()
    game.pointer.request()
    startSoundtrack()
    startAmbientLoop()
  }

  onMounted(async () => {
    void requestKeepAwake()
    if (options.startsAtOnce && (await startGame())) enterPlay()
  })

  return { startGame, enterPlay }
}
