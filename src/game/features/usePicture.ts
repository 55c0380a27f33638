import type { WebGLRenderer } from 'three'
import { watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { screenPixelRatio } from '@/render/canvas'
import type { GameContext } from '../context'
import { fitRenderer } from '../stage'

type Reason =
  | 'away' // a phone's player looks elsewhere
  | 'lost' // the browser has taken the graphics card away
  | 'paused' // a phone's map needs the memory that the picture takes

export interface Picture {
  /** Gives up what the reason asks for. Several may hold at a time. */
  rest(reason: Reason): void
  /** With the last reason everything comes back. */
  wake(reason: Reason): void
  /** To the window's size, and as sharp as the settings allow; a paused phone's picture gets there when it wakes. */
  fitWindow(): void
  /** From now on the game survives that the browser takes the graphics card away. */
  watchContext(renderer: WebGLRenderer): void
}

/** The one who gives the graphics memory of a running game up while its picture rests, and takes it back. */
export function usePicture(game: GameContext): Picture {
  const { store, view, leaving } = game
  const reasons = new Set<Reason>()

  function rest(reason: Reason) {
    reasons.add(reason)
    stopOrGoOnDrawing()
    if (!game.world) return
    const { renderer, windowManager, postProcessingManager: effects, buildingShadowMap } = game.world
    if (reason === 'away') {
      effects.releaseWindowBloomResources()
      buildingShadowMap.releaseRenderTargets()
    }
    if (reason === 'paused') {
      windowManager.stopListening()
      renderer.setPixelRatio(1)
      renderer.setSize(8, 8, false)
      effects.setSize(8, 8, 1)
    }
  }

  function wake(reason: Reason) {
    if (!reasons.delete(reason)) return
    stopOrGoOnDrawing()
    if (reasons.size > 0 || !game.world) return
    const { windowManager, cityGrid } = game.world
    fitWindow()
    windowManager.startListening()
    cityGrid.invalidateSharedTextures()
    cityGrid.renderShadows()
  }

  /** A paused picture is drawn now and then, however small it is. */
  function stopOrGoOnDrawing() {
    game.loop.contextLost = reasons.has('away') || reasons.has('lost')
  }

  function fitWindow() {
    if (!game.world || reasons.has('paused')) return
    const { renderer, camera, postProcessingManager: effects } = game.world
    fitRenderer(renderer)
    effects.setSize(innerWidth, innerHeight, screenPixelRatio())
    camera.aspect = innerWidth / innerHeight
    camera.updateProjectionMatrix()
  }

  if (isMobile()) {
    const isPaused = () => store.isPaused && view.gameplayActive
    watch(isPaused, (paused) => (paused ? rest('paused') : wake('paused')), { flush: 'post' })
  }

  return {
    rest,
    wake,
    fitWindow,

    watchContext({ domElement: canvas }) {
      const onLost = (event: Event) => {
        event.preventDefault() // else there is no way back
        console.warn('[WebGL] Context lost — pausing render')
        rest('lost')
      }
      const onRestored = () => {
        console.warn('[WebGL] Context restored — resuming render')
        wake('lost')
      }
      canvas.addEventListener('webglcontextlost', onLost, { signal: leaving })
      canvas.addEventListener('webglcontextrestored', onRestored, { signal: leaving })
    },
  }
}
