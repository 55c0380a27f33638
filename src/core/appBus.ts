import mitt from 'mitt'
import type { AchievementId } from './achievementIds'

/** What concerns the application and not one game. Scripts outside the game reach it as the page's `$bus`. */
export type AppEvents = {
  achievementUnlocked: AchievementId
  /** Asks for the start menu, whatever is going on. */
  goToMenu: undefined
  /** The player has returned to the start menu. */
  endSplash: undefined
}

export const appBus = mitt<AppEvents>()
