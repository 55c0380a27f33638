import { onMounted } from 'vue'
import type { GameContext } from '../context'

const IDLE_MS = 5000
/** Held keys and sticks send no events, so the frames ask this often. */
const HELD_INPUT_MS = 1000

export interface IdleUi {
  /** Until the player has done something, and rested again. */
  show(): void
  /** The player does something. */
  reset(event?: Event): void
  /** Once a frame. */
  noticeHeldInput(): void
  setEnabled(enabled: boolean): void
  /** The player's own switch. */
  toggleVisibility(): void
}

/** The HUD fades while nobody touches anything. */
export function useIdleUi(game: GameContext): IdleUi {
  const { store, view, leaving } = game
  let enabled = true
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastHeld = 0

  const isFlying = () => !store.isPaused && !view.showInstructions && !view.showGameOver

  function reset(event?: Event) {
    if (!enabled) return
    const wasHidden = view.uiIdleHidden
    show()
    timer = setTimeout(() => {
      view.uiIdleHidden = isFlying()
    }, IDLE_MS)
    if (wasHidden && isFlying() && event?.type === 'touchstart') tapHiddenMinimap(event as TouchEvent)
  }

  function show() {
    view.uiIdleHidden = false
    clearTimeout(timer)
  }

  /** The faded HUD lets touches through; on the map they still mean what they mean on a visible one. */
  function tapHiddenMinimap({ touches: [touch] }: TouchEvent) {
    const box = document.querySelector('.minimap-container--tappable')?.getBoundingClientRect()
    if (!box || !touch) return
    const { clientX: x, clientY: y } = touch
    if (x >= box.left && x <= box.right && y >= box.top && y <= box.bottom) game.pause.toggle()
  }

  onMounted(() => {
    const options = { signal: leaving, passive: true }
    for (const type of ['mousemove', 'touchstart', 'touchmove', 'keydown', 'gamepadconnected']) {
      window.addEventListener(type, reset, options)
    }
    leaving.addEventListener('abort', () => {
      clearTimeout(timer)
      document.body.classList.remove('replies-hidden')
    })
  })

  return {
    show,
    reset,
    noticeHeldInput() {
      const input = game.world?.inputHandler
      const now = performance.now()
      if (!enabled || !input || now - lastHeld < HELD_INPUT_MS) return
      const isHeld = input.isMovementInputActive() || input.isRightStickActive() || input.isGamepadAltitudeActive()
      if (!isHeld && !input.getInputState().pressingSpace) return
      lastHeld = now
      reset()
    },
    setEnabled(on) {
      enabled = on
      if (!on) show()
    },
    toggleVisibility() {
      view.uiManuallyHidden = !view.uiManuallyHidden
      document.body.classList.toggle('replies-hidden', view.uiManuallyHidden)
    },
  }
}
