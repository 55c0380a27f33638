import { onMounted, watch } from 'vue'
import type { CityId } from '@/core/cities/types'
import { gameEvents } from '@/core/EventBus'
import { i18n } from '@/i18n/i18n'
import type { GameContext } from '../context'

/** Points after which the game is saved automatically. */
const SCORE_STEP = 100
/** Delay of the automatic save after a change of section. */
const SECTION_DELAY_MS = 1000

type LoadedGame = NonNullable<Awaited<ReturnType<GameContext['store']['loadAutosave']>>>

export interface Saves {
  /** Saves the game by the player's wish. False if it has failed; the player has then been told why. */
  save(): Promise<boolean>
  /** Saves the game automatically, over the city's last automatic save. */
  autosave(): void
  /** Loads a saved game and starts it. The id "autosave" stands for the city's automatic save. */
  load(id: string, city: CityId): Promise<void>
  continueFromAutosave(city: CityId): Promise<void>
}

export function useSaves(game: GameContext): Saves {
  const { store, view, options, leaving } = game
  let isLoading = false
  /** Time of play at the last save, in seconds. */
  let savedTime = Number.NaN
  let lastAutosaveScore = 0
  let sectionTimer: ReturnType<typeof setTimeout> | undefined

  async function save(): Promise<boolean> {
    const { elapsedTime } = game.clock
    void store.keepGameOfOtherTab()
    try {
      store.setCooRadius(view.cooRadius)
      savedTime = elapsedTime
      await store.saveGame({ elapsedTime })
      return true
    } catch (error) {
      savedTime = Number.NaN
      console.error('Save failed:', error)
      alert((error instanceof Error && error.message) || i18n.global.t('game.saveFailed'))
      return false
    }
  }

  /** Loads a saved game and starts it. Does nothing while another one is loading, for example after a second click. */
  async function resume(read: () => Promise<LoadedGame | null>, onLoaded?: (saved: LoadedGame) => void) {
    if (isLoading) return
    isLoading = true
    try {
      const saved = await read().catch((error) => {
        console.error('A saved game is damaged:', error)
        store.reset() // a part of it may have been restored
        return null
      })
      if (!saved || leaving.aborted || !(await game.start.startGame())) return
      const { elapsedTime = 0, cooRadius, hasFoundSoulmate } = saved.payload
      game.clock.elapsedTime = elapsedTime
      if (cooRadius) view.cooRadius = cooRadius
      // The game may have been saved behind the screen of the ending, which is closed now.
      if (hasFoundSoulmate) store.setGameOverDismissed(true)
      onLoaded?.(saved)
      placeBird()
      game.entry.enterPlay()
      if (store.gameOverDismissed) game.dove.startDoveNudges()
    } finally {
      isLoading = false
    }
  }

  /** Puts the bird where it was when the game was saved, with the same speed and direction. */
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
  /** Whether something was played since the last save. If not, another tab may have saved a newer game. */
  const hasNews = () => isPlaying() && game.clock.elapsedTime !== savedTime

  async function autosave() {
    const { elapsedTime } = game.clock
    store.setCooRadius(view.cooRadius)
    savedTime = elapsedTime
    if (!(await store.saveAutosave({ elapsedTime }))) savedTime = Number.NaN
  }

  /** Saves at once, even during a break. Another tab may have played on since it began: its game is kept. */
  function autosaveNow() {
    void store.keepGameOfOtherTab()
    void autosave()
  }

  /** Saves during the flight. A bird that flies on by itself in one window leaves alone what is played in another. */
  async function saveOnTheWay() {
    if (view.isTabInactive && ((await store.isPlayedInOtherTab()) || leaving.aborted)) return
    await autosave()
  }

  onMounted(() => {
    if (options.isMultiplayer) return
    game.disposables.onDispose(() => clearTimeout(sectionTimer))
    gameEvents.on('gridSectionChanged', () => {
      clearTimeout(sectionTimer)
      if (isPlaying()) sectionTimer = setTimeout(() => hasNews() && saveOnTheWay(), SECTION_DELAY_MS)
    })
    gameEvents.on('scoreChanged', () => {
      if (!isPlaying() || store.currentScore - lastAutosaveScore < SCORE_STEP) return
      lastAutosaveScore = store.currentScore
      void saveOnTheWay()
    })
    watch(
      () => store.isPaused || view.isTabInactive,
      (isBreak) => {
        if (!isBreak) void (isPlaying() && store.keepGameOfOtherTab())
        else if (hasNews()) void autosave() // at once: the player may close the page next
      },
    )
    watch(
      () => store.mapPin,
      () => isPlaying() && autosaveNow(), // the map is open only while the game is paused
    )
    leaving.addEventListener('abort', () => hasNews() && autosaveNow())
  })

  return {
    save,
    autosave: autosaveNow,
    load: (id, city) => (id === 'autosave' ? continueFromAutosave(city) : resume(() => store.loadGame(id))),
    continueFromAutosave,
  }
}
