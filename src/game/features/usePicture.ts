import type { WebGLRenderer } from 'three'
import { watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GameContext } from '../context'
import { fitRenderer, screenPixelRatio } from '../stage'

/** A phone's player looks elsewhere; the browser has taken the graphics card away; a phone's game is paused. */
type Reason = 'away' | 'lost' | 'paused'

export interface Picture {
  /** Gives up what the reason asks for. Any number of reasons may hold at a time. */
  rest(reason: Reason): void
  /** With the last reason all comes back. */
  wake(reason: Reason): void
  /** Brings it to the window's size, as sharp as the settings allow. */
  fitWindow(): void
  /** From now on the picture survives that the browser takes the graphics card away. */
  watchContext(renderer: WebGLRenderer): void
}

/** Owns the graphics memory of the running game: what is given up while the picture rests comes back from here alone. */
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
    // The map in the pause menu needs the memory that the picture of the world takes.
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
