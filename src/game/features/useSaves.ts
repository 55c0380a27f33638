import { onMounted } from 'vue'
import type { CityId } from '@/core/cities/types'
import { gameEvents } from '@/core/EventBus'
import { i18n } from '@/i18n/i18n'
import type { GameContext } from '../context'

const SCORE_STEP = 100
const SECTION_DELAY_MS = 1000

type LoadedGame = NonNullable<Awaited<ReturnType<GameContext['store']['loadAutosave']>>>

export interface Saves {
  /** The player's own save. False: it has failed, and the player knows why. */
  save(): Promise<boolean>
  /** Over the city's last one. */
  autosave(): void
  /** From the briefing; "autosave" stands for the city's. */
  load(id: string, city: CityId): Promise<void>
  continueFromAutosave(city: CityId): Promise<void>
}

export function useSaves(game: GameContext): Saves {
  const { store, view, options, leaving } = game
  let isLoading = false
  let lastAutosaveScore = 0
  let sectionTimer: ReturnType<typeof setTimeout> | undefined

  async function save(): Promise<boolean> {
    try {
      store.setCooRadius(view.cooRadius)
      await store.saveGame({ elapsedTime: game.clock.elapsedTime })
      return true
    } catch (error) {
      console.error('Save failed:', error)
      alert((error instanceof Error && error.message) || i18n.global.t('game.saveFailed'))
      return false
    }
  }

  /** One at a time: a second click is not a second game. */
  async function resume(read: () => Promise<LoadedGame | null>, onLoaded?: (saved: LoadedGame) => void) {
    if (isLoading) return
    isLoading = true
    try {
      const saved = await read()
      if (!saved || leaving.aborted || !(await game.start.startGame())) return
      const { elapsedTime = 0, cooRadius, hasFoundSoulmate } = saved.payload
      game.clock.elapsedTime = elapsedTime
      if (cooRadius) view.cooRadius = cooRadius
      // Saved behind the ending screen: that is closed now.
      if (hasFoundSoulmate) store.setGameOverDismissed(true)
      onLoaded?.(saved)
      placeBird()
      game.entry.enterPlay()
      if (store.gameOverDismissed) game.dove.startDoveNudges()
    } finally {
      isLoading = false
    }
  }

  /** Where and how it flew when the game was saved. */
  function placeBird() {
    const { position, rotation, velocity, mouseHeightOffset } = store.player
    const flight = game.world?.playerManager
    const bird = flight?.playerObject
    if (!flight || !bird) return
    bird.position.copy(position)
    bird.rotation.set(rotation.x, rotation.y, rotation.z)
    bird.velocity.copy(velocity)
    flight.syncLoadedState(rotation.y, { mouseHeightOffset })
  }

  const continueFromAutosave = (city: CityId) =>
    resume(
      () => store.loadAutosave(city),
      ({ payload }) => {
        lastAutosaveScore = payload.currentScore ?? 0
      },
    )

  const isPlaying = () => view.gameplayActive && !view.showGameOver

  function autosave() {
    store.setCooRadius(view.cooRadius)
    void store.saveAutosave({ elapsedTime: game.clock.elapsedTime })
  }

  onMounted(() => {
    if (options.isMultiplayer) return
    game.disposables.onDispose(() => clearTimeout(sectionTimer))
    gameEvents.on('gridSectionChanged', () => {
      clearTimeout(sectionTimer)
      if (isPlaying()) sectionTimer = setTimeout(() => isPlaying() && autosave(), SECTION_DELAY_MS)
    })
    gameEvents.on('scoreChanged', () => {
      if (!isPlaying() || store.currentScore - lastAutosaveScore < SCORE_STEP) return
      lastAutosaveScore = store.currentScore
      autosave()
    })
    leaving.addEventListener('abort', () => isPlaying() && autosave())
  })

  return {
    save,
    autosave,
    load: (id, city) => (id === 'autosave' ? continueFromAutosave(city) : resume(() => store.loadGame(id))),
    continueFromAutosave,
  }
}
