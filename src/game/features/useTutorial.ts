import { nextTick, useTemplateRef } from 'vue'
import type TutorialOverlay from '@/ui/tutorial/TutorialOverlay.vue'
import { TUTORIAL_STEPS } from '@/ui/tutorial/useTutorialRun'
import type { GameContext } from '../context'
import { wait } from '../waits'

/** After the intro's fade, a moment of flight before the first lesson. */
const FIRST_LESSON_AFTER_MS = 700 + 1500

export interface Tutorial {
  /** A new player has taken off. */
  welcome(): Promise<void>
  begin(): void
  /** From the first lesson on, in the air. */
  replay(): Promise<void>
  end(): void
  /** -1 when it is over. */
  onStepChange(step: number): void
  /** Once a frame, while the player steers. */
  onPlayerMoved(): void
  onPlayerCooed(): void
}

/** What the game does for the lessons: seeds and meter shine, pigeons keep to the point, and one of them has a clue. */
export function useTutorial(game: GameContext): Tutorial {
  const { view, leaving } = game
  const overlay = useTemplateRef<InstanceType<typeof TutorialOverlay>>('tutorialOverlay')

  function setRunning(isRunning: boolean) {
    view.showTutorial = isRunning
    if (game.world) game.world.pigeonManager.tutorialActive = isRunning
  }

  const tutorial: Tutorial = {
    async welcome() {
      await wait(FIRST_LESSON_AFTER_MS, leaving)
      if (!leaving.aborted) tutorial.begin()
    },

    begin: () => setRunning(true),

    async replay() {
      setRunning(false)
      game.pause.resume()
      await nextTick() // only then the lessons know that they have ended
      tutorial.begin()
    },

    end() {
      setRunning(false)
      tutorial.onStepChange(-1)
    },

    onStepChange(step) {
      const { pickupManager, pigeonManager } = game.world ?? {}
      view.tutorialHighlightCoo = step === TUTORIAL_STEPS.birdseed
      if (pickupManager) pickupManager.highlightPickups = view.tutorialHighlightCoo
      if (step === TUTORIAL_STEPS.map) game.idle.show() // whoever has let go to read sees the map again
      const clueStep = game.toggles.on.enableBigMap ? TUTORIAL_STEPS.map : TUTORIAL_STEPS.goodLuck
      if (step === clueStep && pigeonManager) pigeonManager.clueRollsSinceLastClue = 9999
    },

    onPlayerMoved: () => overlay.value?.onPlayerMoved(),
    onPlayerCooed: () => overlay.value?.onPlayerCooed(),
  }
  return tutorial
}
