import { i18n } from '../i18n'
import { cleanPlaceName } from './cleanPlaceName'
import { areaNames, landmarkNames, readsEnglishAreas } from './nameTables'

/** In the player's language, else in English, else as the map has it. Show it as text, never as markup. */
export function getLandmarkName(reference: string, mapName?: string): string {
  const locale = i18n.global.locale.value
  return landmarkNames.name(locale, reference) || landmarkNames.name('en', reference) || mapName || reference
}

/** Like a landmark's, but a reader of Japanese, Korean or Chinese gets the map's own name rather than an English one. */
export function getAreaName(reference: string, mapName?: string): string {
  const locale = i18n.global.locale.value
  const name = areaNames.name(locale, reference) || (readsEnglishAreas(locale) && areaNames.name('en', reference))
  return name ? cleanPlaceName(name, mapName || name) : cleanPlaceName(mapName || reference)
}
