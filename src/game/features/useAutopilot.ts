import { AutoplayManager } from '@/flight/AutoplayManager'
import type { GameContext } from '../context'

export interface Autopilot {
  readonly manager: AutoplayManager
  toggle(on: boolean): void
  /** Behind the ending's screen, without a sound. */
  flyOn(): void
  /** Without giving anything back to the player. */
  stop(): void
  setAutoCoo(on: boolean): void
  /** The player has cooed by hand. */
  noteOwnCoo(): void
  /** Is it time for the next coo by itself? Asked once a frame. */
  isCooDue(): boolean
}

/**
 * The autopilot coos as it flies. With that switched off the flight is calm: no score, no seeds, no streaks, until the
 * player coos.
 */
export function useAutopilot(game: GameContext): Autopilot {
  const { store, view } = game
  const manager = new AutoplayManager()
  let ownAutoCoo = false // what the player had before the autopilot took over
  let nextCoo = 0 // s

  const now = () => performance.now() / 1000

  function settleCalm() {
    const isCalm = view.isAutoplayEnabled && !view.isAutoCooEnabled
    if (!isCalm) view.calmEngaged = false
    view.gamificationHidden = isCalm && !view.calmEngaged
    if (view.gamificationHidden) view.streakVisible = false
    manager.silentMode = isCalm
    game.world?.pickupManager.setSeedsVisible(!view.gamificationHidden && !view.isPerched)
  }

  return {
    manager,

    toggle(on) {
      if (on === view.isAutoplayEnabled || (view.showGameOver && !on)) return
      view.isAutoplayEnabled = on
      if (on) {
        manager.enable()
        ownAutoCoo = view.isAutoCooEnabled
        view.isAutoCooEnabled = true
        game.pointer.release()
      } else {
        manager.disable()
        view.isAutoCooEnabled = ownAutoCoo
        if (!store.isPaused && !view.showGameOver) game.pointer.request()
      }
      settleCalm()
    },

    flyOn() {
      if (!view.isAutoplayEnabled) ownAutoCoo = view.isAutoCooEnabled
      view.isAutoplayEnabled = true
      manager.enableSilent()
    },

    stop() {
      manager.disable()
      view.isAutoplayEnabled = false
    },

    setAutoCoo(on) {
      view.isAutoCooEnabled = on
      if (on) nextCoo = now() + 1
      settleCalm()
    },

    noteOwnCoo() {
      if (!view.gamificationHidden) return
      view.calmEngaged = true
      settleCalm()
    },

    isCooDue() {
      if (!view.isAutoCooEnabled || now() <= nextCoo) return false
      nextCoo = now() + 2.5 + 3 * Math.random()
      return true
    },
  }
}
