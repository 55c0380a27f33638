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

/** The list of saved games shows the autosave under this id. */
export const AUTOSAVE_ID = 'autosave'

const saveId = (timestamp: number) => `save_${timestamp}`

export function saveActions(state: GameState, { switchCity }: { switchCity: SwitchCity }) {
  const currentGame = (playTime?: number): AutosaveEntry => ({
    timestamp: Date.now(),
    cityKey: state.currentCity,
    cityName: cityManager.getCurrentCityName(),
    payload: buildSaveData(state, playTime),
  })

  /** The city counts as saved only when the game is in. */
  async function storeAutosave(game: AutosaveEntry): Promise<AutosaveEntry | null> {
    if (!(await writeAutosave(game, game.cityKey))) return null
    state.autosaveCities = new Set(state.autosaveCities).add(game.cityKey)
    return game
  }

  /** Null, and nothing changed, without a save or when its city does not exist. Very old saves name no city. */
  async function enter<Entry extends AutosaveEntry>(
    game: Entry | null,
    city = state.currentCity,
  ): Promise<Entry | null> {
    if (!game) return null
    const { cityKey = city, payload } = game
    if (cityKey === 'procedural' && payload.proceduralCity) {
      const { seed, tilesX, tilesY } = payload.proceduralCity
      const { setupProceduralCity } = await import('@/procgen/runtime') // large, and seldom needed
      setupProceduralCity(seed, tilesX, tilesY)
    }
    void switchCity(cityKey)
    if (state.currentCity !== cityKey) return null
    applyLoadedGame(state, payload)
    return game
  }

  /** Before another game takes the autosave's place. The id is made from its time, so doing it twice leaves one save. */
  async function promoteAutosaveToManualSave(city: CityId): Promise<void> {
    const game = await readAutosave(city)
    if (game?.payload) await writeSave({ id: saveId(game.timestamp), ...game })
  }

  return {
    /** At start-up, before anything asks for saved games. */
    async initializeStore(): Promise<void> {
      const [completed] = await Promise.all([readCompletedCities(), moveSharedAutosave()])
      state.completedCities = completed
      state.autosaveCities = new Set(await readAutosaveCities())
    },

    /** Fails when the game could not be stored. What was saved becomes the city's autosave as well. */
    async saveGame({ elapsedTime }: { elapsedTime?: number } = {}): Promise<SaveEntry> {
      const game = currentGame(elapsedTime)
      const entry = { id: saveId(game.timestamp), ...game }
      await writeSave(entry)
      await storeAutosave(game)
      return entry
    },

    /** Null when the game could not be stored; the autosave before it is still there then. */
    saveAutosave: ({ elapsedTime }: { elapsedTime?: number } = {}) => storeAutosave(currentGame(elapsedTime)),

    async loadGame(id: string): Promise<SaveEntry | null> {
      const game = await readSave(id)
      if (game?.cityKey) await promoteAutosaveToManualSave(game.cityKey).catch(() => {}) // logged
      return enter(game)
    },
    loadAutosave: async (city: CityId) => enter(await readAutosave(city), city),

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
  /** `store.hasAutosaveForCity(city)` */
  hasAutosaveForCity: computed(() => (city: CityId) => state.autosaveCities.has(city)),
})
