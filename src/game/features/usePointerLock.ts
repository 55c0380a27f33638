import { onMounted } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GameContext } from '../context'

/** How long a freed pointer and the pause key count as one press: Escape causes both, but must pause only once. */
const ONE_PRESS_MS = 500

export interface PointerLock {
  request(): void
  release(): void
  hasJustPaused(): boolean
  stampPause(): void
}

/** Locks the mouse pointer to the game while the player flies. */
export function usePointerLock(game: GameContext): PointerLock {
  const { store, view, leaving } = game
  let isOurRelease = false
  let pausedAt = Number.NEGATIVE_INFINITY

  const canvas = () => game.world?.renderer.domElement
  const hasJustPaused = () => performance.now() - pausedAt < ONE_PRESS_MS
  const stampPause = () => {
    pausedAt = performance.now()
  }

  function request() {
    const element = canvas()
    if (!element || isMobile() || view.isAutoplayEnabled || document.pointerLockElement === element) return
    // The browser refuses the lock without a recent click or key; the next one asks again.
    Promise.resolve(element.requestPointerLock?.()).catch(() => {})
  }

  function release() {
    if (!document.pointerLockElement) return
    isOurRelease = true
    document.exitPointerLock()
  }

  function onChange() {
    const element = canvas()
    if (!element) return
    if (document.pointerLockElement === element) {
      if (store.isPaused || view.showGameOver || view.isAutoplayEnabled) release()
    } else if (isOurRelease) isOurRelease = false
    else if (view.showPostcard && document.hasFocus()) {
      game.dove.handlePostcardContinue() // Escape frees the pointer, and the page may not hear of the key
    } else if (!store.isPaused && !view.isAutoplayEnabled && game.pause.canPause() && !hasJustPaused()) {
      stampPause()
      game.pause.pause()
    }
  }

  const requestInPlay = () => {
    if (!store.isPaused && game.pause.canPause()) request()
  }

  onMounted(() => {
    const options = { signal: leaving }
    document.addEventListener('pointerlockchange', onChange, options)
    document.addEventListener('mousedown', requestInPlay, options)
    document.addEventListener('keydown', ({ code }) => code !== 'Escape' && code !== 'KeyM' && requestInPlay(), options)
  })

  return { request, release, hasJustPaused, stampPause }
}
