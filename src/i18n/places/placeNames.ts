import { i18n } from '../i18n'
import { cleanPlaceName } from './cleanPlaceName'
import { areaNames, landmarkNames, readsEnglishAreas } from './nameTables'

/** Name of a landmark in the player's language, else in English, else as on the map. Show it as text, not as HTML. */
export function getLandmarkName(reference: string, mapName?: string): string {
  const locale = i18n.global.locale.value
  return landmarkNames.name(locale, reference) || landmarkNames.name('en', reference) || mapName || reference
}

/** Name of an area in the player's language, else in English (not for Asian languages), else as on the map. */
export function getAreaName(reference: string, mapName?: string): string {
  const locale = i18n.global.locale.value
  const name = areaNames.name(locale, reference) || (readsEnglishAreas(locale) && areaNames.name('en', reference))
  return name ? cleanPlaceName(name, mapName || name) : cleanPlaceName(mapName || reference)
}
