import { computed } from 'vue'
import { cityManager } from '@/core/CityManager'
import type { CityId } from '@/core/cities/types'
import type { GameState } from '../state'
import type { worldActions } from '../world'
import { type AutosaveEntry, buildSaveData, type SaveEntry } from './record'
import { applyLoadedGame } from './restore'
import {
  deleteSaveRecord,
  findNewestAutosaveCity,
  moveSharedAutosave,
  readAllSaves,
  readAutosave,
  readAutosaveCities,
  readCompletedCities,
  readLastPlayedMarker,
  readSave,
  writeAutosave,
  writeSave,
} from './SaveDatabase'

type SwitchCity = ReturnType<typeof worldActions>['switchCity']

/** Id of the autosave in the list of saved games. */
export const AUTOSAVE_ID = 'autosave'

/** How much of another tab's game may be lost when this page saves over it. */
const SHORT_GAME_MS = 60_000

const saveId = (timestamp: number) => `save_${timestamp}`

export function saveActions(state: GameState, { switchCity }: { switchCity: SwitchCity }) {
  const currentGame = (playTime?: number): AutosaveEntry => ({
    timestamp: Date.now(),
    cityKey: state.currentCity,
    cityName: cityManager.getCurrentCityName(),
    payload: buildSaveData(state, playTime),
  })

  /** Time of the autosave that this page has stored or loaded last. */
  let lastAutosave = 0

  /** Stores an autosave. Only after that the city counts as saved; null if it has failed. */
  async function storeAutosave(game: AutosaveEntry): Promise<AutosaveEntry | null> {
    if (!(await writeAutosave(game, game.cityKey))) return null
    lastAutosave = game.timestamp
    state.autosaveCities = new Set(state.autosaveCities).add(game.cityKey)
    return game
  }

  /** Loads a save into the state. Without a save or if its city doesn't exist, returns null and changes nothing. */
  async function enter<Entry extends AutosaveEntry>(
    game: Entry | null,
    city = state.currentCity,
  ): Promise<Entry | null> {
    if (!game) return null
    const { cityKey = city, payload } = game
    if (cityKey === 'procedural' && payload.proceduralCity) {
      const { seed, tilesX, tilesY } = payload.proceduralCity
      const { setupProceduralCity } = await import('@/procgen/runtime') // a large module that is rarely needed
      setupProceduralCity(seed, tilesX, tilesY)
    }
    void switchCity(cityKey)
    if (state.currentCity !== cityKey) return null
    applyLoadedGame(state, payload)
    return game
  }

  /** Copies the autosave to the manual saves before another game replaces it. Copying it twice leaves one save. */
  async function promoteAutosaveToManualSave(city: CityId): Promise<void> {
    await keep(await readAutosave(city))
  }

  async function keep(game: AutosaveEntry | null): Promise<void> {
    if (game?.payload) await writeSave({ id: saveId(game.timestamp), ...game })
  }

  /** Makes the autosave a manual save if another tab has played on for more than a moment. */
  async function keepOther(game: AutosaveEntry | null): Promise<void> {
    if (game && game.timestamp - lastAutosave > SHORT_GAME_MS) await keep(game).catch(() => {}) // has been logged
  }

  return {
    /** Reads what is known of saved games. Call it at start-up, before the list of saved games is needed. */
    async initializeStore(): Promise<void> {
      const [completed] = await Promise.all([readCompletedCities(), moveSharedAutosave()])
      state.completedCities = completed
      state.autosaveCities = new Set(await readAutosaveCities())
    },

    /** Saves the game by the player's wish, and also as the city's autosave. Rejects if it can't be stored. */
    async saveGame({ elapsedTime }: { elapsedTime?: number } = {}): Promise<SaveEntry> {
      const game = currentGame(elapsedTime)
      const entry = { id: saveId(game.timestamp), ...game }
      await writeSave(entry)
      await storeAutosave(game)
      return entry
    },

    /** Saves the game automatically. Null if it can't be stored; the last autosave then stays. */
    saveAutosave: ({ elapsedTime }: { elapsedTime?: number } = {}) => storeAutosave(currentGame(elapsedTime)),

    async loadGame(id: string): Promise<SaveEntry | null> {
      const game = await readSave(id)
      if (game?.cityKey) await promoteAutosaveToManualSave(game.cityKey).catch(() => {}) // the failure has been logged
      return enter(game)
    },
    async loadAutosave(city: CityId): Promise<AutosaveEntry | null> {
      const game = await enter(await readAutosave(city), city)
      if (game) lastAutosave = game.timestamp
      return game
    },

    /**
     * Call it before this page saves again after a break. If another tab has played on in this city meanwhile, its game
     * becomes a manual save. It needn't be awaited: the game is read before a save that is called later replaces it.
     */
    async keepGameOfOtherTab(): Promise<void> {
      await keepOther(await readAutosave(state.currentCity))
    },

    /**
     * Whether another tab is being played in this city. A game that has been left there for a while becomes a manual
     * save, so that this page can save again.
     */
    async isPlayedInOtherTab(): Promise<boolean> {
      const game = await readAutosave(state.currentCity)
      const isPlayed = game !== null && game.timestamp > lastAutosave && Date.now() - game.timestamp < SHORT_GAME_MS
      if (!isPlayed) await keepOther(game)
      return isPlayed
    },

    getSavedGames: readAllSaves,
    getAutosave: readAutosave,

    async deleteSave(id?: string): Promise<boolean> {
      return id && id !== AUTOSAVE_ID ? deleteSaveRecord(id) : false
    },

    getLastPlayedCity: async () => (await readLastPlayedMarker()) ?? findNewestAutosaveCity(),
    promoteAutosaveToManualSave,
  }
}

export const saveGetters = (state: GameState) => ({
  /** Function that says whether a city has an autosave: `store.hasAutosaveForCity(city)`. */
  hasAutosaveForCity: computed(() => (city: CityId) => state.autosaveCities.has(city)),
})
