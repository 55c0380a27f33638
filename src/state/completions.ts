import { computed } from 'vue'
import type { CityId } from '@/core/cities/types'
import { type CompletedCities, isCityRecordCompleted, MAIN_CITIES } from '@/core/cityCatalogue'
import { mergeCompletions } from './saves/mergeCompletions'
import { writeCompletedCities } from './saves/SaveDatabase'
import type { GameState } from './state'

/** Result of a game. */
interface Ending {
  cityKey: CityId
  /** Time of play in seconds. */
  playTime: number
  noClues: boolean
  halfClues: boolean
}

/** Adds new records to the state at once, and then stores them. */
export async function addCompletions(state: GameState, cities: CompletedCities): Promise<void> {
  state.completedCities = mergeCompletions(state.completedCities, cities)
  const stored = await writeCompletedCities(state.completedCities)
  state.completedCities = mergeCompletions(state.completedCities, stored)
}

export const completionActions = (state: GameState) => ({
  /** Records that the soulmate has been found. */
  setCityCompleted({ cityKey, playTime, noClues, halfClues }: Ending) {
    const time = noClues ? 'noCluesPlayTime' : halfClues ? 'halfCluesPlayTime' : 'playTime'
    void addCompletions(state, { [cityKey]: { completedAt: Date.now(), [time]: playTime } })
  },

  /** Records that every landmark on the city's list has been visited. */
  setDatesCompleted({ cityKey, playTime, noClues, halfClues }: Ending) {
    if (!cityKey || !playTime) return
    const time = noClues ? 'datesNoCluesPlayTime' : halfClues ? 'datesHalfCluesPlayTime' : 'datesPlayTime'
    void addCompletions(state, { [cityKey]: { datesCompletedAt: Date.now(), [time]: playTime } })
  },
})

export const completionGetters = (state: GameState) => ({
  hasCompletedAllCities: computed(() =>
    MAIN_CITIES.every((city) => isCityRecordCompleted(state.completedCities[city])),
  ),
})
