import type { GameOptions } from './context'

/** What the screen shows. Nothing in here changes in every frame. */
export const startView = ({ startsAtOnce, isMultiplayer }: GameOptions) => ({
  /** Briefing or intro: the bird takes no input, the camera stays close. */
  showInstructions: !startsAtOnce && !isMultiplayer,
  isIntroFading: false,
  /** Play has begun. */
  gameplayActive: false,
  showGameOver: false,
  showPostcard: false,
  /** The white sheet over a world in the making. */
  showSceneFade: true,
  sceneFadeOpacity: 1,
  /** Whole seconds of play; `clock.elapsedTime` has the fractions. */
  playSeconds: 0,
  /** The player brakes, and looks around. */
  isSlowLookActive: false,
  isAutoplayEnabled: false,
})

export type GameView = ReturnType<typeof startView>
