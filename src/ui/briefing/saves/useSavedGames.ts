import { computed, type Ref, shallowRef, watch } from 'vue'
import type { CityId } from '@/core/cities/types'
import { AUTOSAVE_ID } from '@/state/saves/actions'
import { useGameStore } from '@/state/store'
import type { SavedGame } from './saveTexts'

/**
 * Lists the saved games of the city in view, the autosave first. The clue mode follows the autosave until the player
 * chooses another one.
 */
export function useSavedGames(city: Ref<CityId>) {
  const store = useGameStore()
  const savedGames = shallowRef<readonly SavedGame[]>([])
  const autosave = computed(() => savedGames.value.find(({ isAutosave }) => isAutosave))
  /** Whether the player has chosen a clue mode. An autosave that loads later then doesn't change it. */
  let keepsClues = false

  async function refreshSavedGames() {
    const cityKey = city.value
    const [saves, last] = await Promise.all([store.getSavedGames(), store.getAutosave(cityKey)])
    if (city.value !== cityKey) return
    savedGames.value = [
      ...(last ? [{ ...last, id: AUTOSAVE_ID, isAutosave: true } as const] : []),
      ...saves.filter((save) => save.cityKey === cityKey),
    ]
  }

  async function openCity(cityKey: CityId) {
    savedGames.value = []
    keepsClues = false
    if (!store.hasAutosaveForCity(cityKey)) {
      store.loadCluesEnabled()
      store.loadClueDensity()
    }
    await refreshSavedGames()
    if (city.value === cityKey && !keepsClues) store.applyClueModeFromSave(autosave.value?.payload)
  }
  watch(city, openCity, { immediate: true })

  return {
    savedGames,
    autosave,
    refreshSavedGames,
    async deleteSavedGame(id: string) {
      await store.deleteSave(id)
      await refreshSavedGames()
    },
    keepClues() {
      keepsClues = true
    },
  }
}
