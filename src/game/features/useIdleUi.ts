import { onMounted } from 'vue'
import type { GameContext } from '../context'

const IDLE_MS = 5000
/** Interval at which frames check for held keys and sticks, which send no events. */
const HELD_INPUT_MS = 1000

export interface IdleUi {
  /** Shows the HUD until the player has done something and then been idle again. */
  show(): void
  /** Call when the player does something: shows the HUD for some seconds more. */
  reset(event?: Event): void
  /** Call once per frame: held keys and sticks keep the HUD visible. */
  noticeHeldInput(): void
  setEnabled(enabled: boolean): void
  /** Shows or hides the HUD by the player's wish. */
  toggleVisibility(): void
}

/** Fades the HUD while the player is idle. */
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

  /** Pauses the game for a tap on the faded minimap, as on a visible one. The faded HUD receives no touches itself. */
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
