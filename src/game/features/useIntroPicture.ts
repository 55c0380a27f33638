import type { WebGLRenderer } from 'three'
import { isMobile } from '@/core/device/DevicePerformance'
import { PLAYER_LAYER } from '@/core/renderLayers'
import { discardRenderer } from '@/render/canvas'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'
import { createRenderer } from '../stage'
import { wait } from '../waits'

const WORLD_LAYER = 0
const FADE_MS = 700

export interface IntroPicture {
  /** Second renderer, which draws only the bird; null while the world's own picture is enough. */
  readonly renderer: WebGLRenderer | null
  open(world: GameWorld): void
  fadeOut(): Promise<void>
  draw(world: GameWorld): void
}

/** Shows the bird alone on white while a saved game's world is built behind the briefing. */
export function useIntroPicture(game: GameContext): IntroPicture {
  let renderer: WebGLRenderer | null = null

  function putBirdOn({ playerManager }: GameWorld, layer: number) {
    playerManager.playerObject?.traverse((part) => part.layers.set(layer))
  }

  function close() {
    if (renderer) discardRenderer(renderer)
    renderer = null
    if (game.world) putBirdOn(game.world, WORLD_LAYER)
  }

  return {
    get renderer() {
      return renderer
    },

    open(world) {
      putBirdOn(world, PLAYER_LAYER)
      if (isMobile()) return // a phone gets no second renderer: the bird stays hidden there
      game.view.pigeonDriver = null // the bird of the game replaces the overlay pigeon
      renderer = createRenderer()
      game.disposables.onDispose(close)
      renderer.setClearColor('white', 1)
      renderer.domElement.className = 'intro-canvas'
      world.renderer.domElement.after(renderer.domElement)
    },

    async fadeOut() {
      if (renderer) {
        game.view.isIntroFading = true
        renderer.domElement.classList.add('fading')
        await wait(FADE_MS, game.leaving)
        game.view.isIntroFading = false
      }
      close()
    },

    draw({ scene, camera, postProcessingManager }) {
      if (!renderer) return
      if (game.view.isIntroFading) {
        postProcessingManager.renderWithLayers(WORLD_LAYER, PLAYER_LAYER, renderer)
        return
      }
      // The world stays hidden: only the bird is drawn.
      const { background } = scene
      scene.background = null
      camera.layers.set(PLAYER_LAYER)
      renderer.render(scene, camera)
      camera.layers.set(WORLD_LAYER)
      scene.background = background
    },
  }
}
