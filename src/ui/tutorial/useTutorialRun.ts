import { onScopeDispose, ref, watch } from 'vue'

/** Steps of the tutorial, in their order. */
export const TUTORIAL_STEPS = {
  fly: 0,
  coo: 1,
  altitude: 2,
  soulmate: 3,
  birdseed: 4,
  rejections: 5,
  clues: 6,
  map: 7,
  goodLuck: 8,
} as const

const { fly, coo, map, goodLuck } = TUTORIAL_STEPS

/**
 * Time that each step stays, in milliseconds. The first one waits until the player flies, the second one also for a
 * coo.
 */
const STEP_MS = [0, 2000, 4000, 4000, 6000, 4000, 4000, 4000, 4000]
/** Shortest time that a line stays, in milliseconds, so that quick players can read it too. */
const MIN_DISPLAY_MS = 2000
const START_MS = 50
const FADE_MS = 400

interface TutorialRunOptions {
  /** Whether the tutorial runs. It begins anew each time this becomes true. */
  isActive: () => boolean
  /** Whether the game is paused, which stops the time of the steps. */
  isPaused: () => boolean
  hasMap: () => boolean
  /** Called with each step that begins, from the second on, and with -1 when the tutorial ends. */
  onStep: (step: number) => void
  onComplete: () => void
}

/** Runs the tutorial: shows what is to be learned, and moves on when the player has learned it. */
export function useTutorialRun({ isActive, isPaused, hasMap, onStep, onComplete }: TutorialRunOptions) {
  const currentStep = ref(0)
  const showText = ref(false)
  let stepStartTime = 0
  let hasCooed = false
  let isRunning = false

  let change: ReturnType<typeof setTimeout> | undefined // between two lines
  let stepTimer: ReturnType<typeof setTimeout> | undefined
  let stepTimeLeft = 0 // ms; 0 while the step doesn't end by time
  let resumedAt = 0

  function show(step: number) {
    currentStep.value = step
    stepStartTime = performance.now()
    showText.value = true
    hasCooed = false
    stepTimeLeft = STEP_MS[step]
    if (!isPaused()) runStepTimer()
  }

  function runStepTimer() {
    if (!stepTimeLeft) return
    resumedAt = performance.now()
    stepTimer = setTimeout(() => {
      stepTimeLeft = 0
      if (currentStep.value !== coo || hasCooed) advance()
    }, stepTimeLeft)
  }

  function holdStepTimer() {
    clearTimeout(stepTimer)
    if (stepTimeLeft) stepTimeLeft = Math.max(1, stepTimeLeft - (performance.now() - resumedAt))
  }

  function advance() {
    if (!showText.value) return // the next step is already on its way
    stop()
    const following = currentStep.value + 1
    const next = following === map && !hasMap() ? following + 1 : following
    if (next > goodLuck) onStep(-1)
    change = setTimeout(() => {
      if (next <= goodLuck) {
        onStep(next)
        return show(next)
      }
      isRunning = false
      onComplete()
    }, FADE_MS)
  }

  function stop() {
    clearTimeout(change)
    clearTimeout(stepTimer)
    stepTimeLeft = 0
    showText.value = false
  }

  const isReadable = () => performance.now() - stepStartTime >= MIN_DISPLAY_MS

  watch(
    isActive,
    (active) => {
      stop()
      if (active) change = setTimeout(show, START_MS, fly)
      else if (isRunning) onStep(-1)
      isRunning = active
    },
    { immediate: true },
  )
  watch(isPaused, (paused) => (paused ? holdStepTimer() : runStepTimer()))
  onScopeDispose(stop)

  return {
    currentStep,
    showText,
    playerMoved() {
      if (showText.value && currentStep.value === fly && isReadable()) advance()
    },
    playerCooed() {
      if (!showText.value || currentStep.value !== coo) return
      hasCooed = true
      if (isReadable()) advance()
    },
  }
}
