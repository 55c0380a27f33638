import { AutoplayManager } from '@/flight/AutoplayManager'
import type { GameContext } from '../context'

export interface Autopilot {
  readonly manager: AutoplayManager
  toggle(on: boolean): void
  /** Lets the bird fly on behind the screen of the ending, without cooing. */
  flyOn(): void
  /** Switches the autopilot off without restoring the player's own setting for automatic coos. */
  stop(): void
  setAutoCoo(on: boolean): void
  /** Call when the player has cooed by hand, which brings score, seeds and streaks back in a calm flight. */
  noteOwnCoo(): void
  /** True if an automatic coo is due. Call once per frame. */
  isCooDue(): boolean
}

/**
 * The autopilot, which flies and coos by itself. If its coos are switched off, the flight is calm: score, seeds and
 * streaks are hidden until the player coos.
 */
export function useAutopilot(game: GameContext): Autopilot {
  const { store, view } = game
  const manager = new AutoplayManager()
  let ownAutoCoo = false // the player's own setting, restored after the autopilot
  let nextCoo = 0 // time of the next automatic coo, in seconds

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
