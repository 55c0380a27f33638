import mitt from 'mitt'
import type { AchievementId } from './achievementIds'

/** Events of the whole application. Scripts outside the game reach their bus as the page's `$bus`. */
export type AppEvents = {
  achievementUnlocked: AchievementId
  /** Asks the application to return to the start menu from any screen. */
  goToMenu: undefined
  /** The player has returned to the start menu. */
  endSplash: undefined
}

export const appBus = mitt<AppEvents>()
