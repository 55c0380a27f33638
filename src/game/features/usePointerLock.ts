import { onMounted } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GameContext } from '../context'

/** The browser frees the pointer on Escape, which is also the key that pauses: one press counts once. */
const ONE_PRESS_MS = 500

export interface PointerLock {
  request(): void
  release(): void
  hasJustPaused(): boolean
  stampPause(): void
}

/** The mouse pointer belongs to the game while the player flies. */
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
    // Without a recent gesture it is refused; the next click or key asks again.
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
    else if (!store.isPaused && !view.isAutoplayEnabled && game.pause.canPause() && !hasJustPaused()) {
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
