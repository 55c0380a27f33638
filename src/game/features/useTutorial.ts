import { nextTick, useTemplateRef } from 'vue'
import type TutorialOverlay from '@/ui/tutorial/TutorialOverlay.vue'
import { TUTORIAL_STEPS } from '@/ui/tutorial/useTutorialRun'
import type { GameContext } from '../context'
import { wait } from '../waits'

/** Delay before the first lesson: the intro fades out, and the player flies for a moment. */
const FIRST_LESSON_AFTER_MS = 700 + 1500

export interface Tutorial {
  /** Starts the tutorial a moment after a new player has taken off. */
  welcome(): Promise<void>
  begin(): void
  /** Resumes the game and starts the tutorial again from the first lesson. */
  replay(): Promise<void>
  end(): void
  /** Prepares the game for a step of the tutorial; -1 when it is over. */
  onStepChange(step: number): void
  /** Tells the tutorial that the player steers. Call in every such frame. */
  onPlayerMoved(): void
  onPlayerCooed(): void
}

/** Runs the tutorial: highlights seeds and coo meter, keeps pigeons from remarks, and lets one of them give a clue. */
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
      await nextTick() // the overlay notices the end only when Vue has updated it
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
      if (step === TUTORIAL_STEPS.map) game.idle.show() // the HUD may have faded while the player was reading
      const clueStep = game.toggles.on.enableBigMap ? TUTORIAL_STEPS.map : TUTORIAL_STEPS.goodLuck
      if (step === clueStep && pigeonManager) pigeonManager.clueRollsSinceLastClue = 9999
    },

    onPlayerMoved: () => overlay.value?.onPlayerMoved(),
    onPlayerCooed: () => overlay.value?.onPlayerCooed(),
  }
  return tutorial
}
