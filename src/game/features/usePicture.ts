import type { WebGLRenderer } from 'three'
import { watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { screenPixelRatio } from '@/render/canvas'
import type { GameContext } from '../context'
import { fitRenderer } from '../stage'

type Reason =
  | 'away' // a phone's page is in the background
  | 'lost' // the WebGL context is lost
  | 'paused' // the game is paused on a phone, whose map needs the memory of the picture

export interface Picture {
  /** Stops drawing or frees graphics memory, as the reason requires. Several reasons may apply at a time. */
  rest(reason: Reason): void
  /** Ends a reason. After the last one the picture is restored. */
  wake(reason: Reason): void
  /** Fits the picture to the window, as sharp as the settings allow. On a paused phone it is fitted after the pause. */
  fitWindow(): void
  /** Lets the game survive a lost WebGL context. */
  watchContext(renderer: WebGLRenderer): void
}

/** Frees graphics memory of a running game while its picture isn't needed, and restores it afterwards. */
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

  /** Stops or resumes the drawing. A paused game is still drawn now and then, however small its picture is. */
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
        event.preventDefault() // else the browser never restores the context
        console.warn('[WebGL] Context lost — pausing render')
        rest('lost')
      }
      const onRestored = () => {
        console.warn('[WebGL] Context restored — resuming render')
        game.world?.cityGrid.streetLabels?.names.atlas.uploadAll()
        wake('lost')
      }
      canvas.addEventListener('webglcontextlost', onLost, { signal: leaving })
      canvas.addEventListener('webglcontextrestored', onRestored, { signal: leaving })
    },
  }
}
