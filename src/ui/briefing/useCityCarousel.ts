import { computed, onMounted, ref, watch } from 'vue'
import type { CityId } from '@/core/cities/types'
import { type CatalogueCity, defaultCityForLanguage, getSelectableCities } from '@/core/cityCatalogue'
import { i18n } from '@/i18n/i18n'
import { playMapSelectSound } from '@/state/audio/AudioManager'
import { useGameStore } from '@/state/store'

/**
 * Steps through the cities to choose from, round and round. Opens on the one played last, or on the one that fits the
 * player's language.
 */
export function useCityCarousel(onCity: (city: CityId) => void) {
  const store = useGameStore()
  const cities = computed(() => getSelectableCities(store.completedCities))
  const currentIndex = ref(0)
  const currentCity = computed(() => cities.value[currentIndex.value])
  /** Whether the player has chosen a city. The one played last, which loads late, then doesn't replace it. */
  let hasChosen = false

  function show(isWanted: (city: CatalogueCity) => boolean): boolean {
    const index = cities.value.findIndex(isWanted)
    if (index >= 0) currentIndex.value = index
    return index >= 0
  }

  onMounted(async () => {
    const last = await store.getLastPlayedCity()
    if (hasChosen) return
    const home = defaultCityForLanguage(i18n.global.locale.value)
    if (last) show(({ key }) => key === last)
    else if (!show(({ key, unlocked }) => unlocked && key === home)) show(({ unlocked }) => unlocked)
  })
  watch(() => currentCity.value.key, onCity, { immediate: true })

  return {
    currentCity,
    navigateCity(step: 1 | -1) {
      playMapSelectSound()
      hasChosen = true
      const count = cities.value.length
      currentIndex.value = (currentIndex.value + step + count) % count
    },
    keepCity() {
      hasChosen = true
    },
  }
}
