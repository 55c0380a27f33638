import type { WebGLRenderer } from 'three'
import type { GameContext } from './context'
import { fitRenderer } from './stage'

/** The game flies on without a picture, and draws again once the browser gives the graphics card back. */
export function surviveContextLoss(game: GameContext, renderer: WebGLRenderer): void {
  const { leaving, loop } = game
  const { domElement: canvas } = renderer
  const onLost = (event: Event) => {
    event.preventDefault() // else there is no way back
    console.warn('[WebGL] Context lost — pausing render')
    loop.contextLost = true
  }
  const onRestored = () => {
    console.warn('[WebGL] Context restored — resuming render')
    fitRenderer(renderer)
    game.world?.cityGrid.invalidateSharedTextures()
    loop.contextLost = false
  }
  canvas.addEventListener('webglcontextlost', onLost, { signal: leaving })
  canvas.addEventListener('webglcontextrestored', onRestored, { signal: leaving })
}
