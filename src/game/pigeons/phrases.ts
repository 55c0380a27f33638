import { pick } from '@/core/prng'
import { getMessageList } from '@/i18n/i18n'
import type { GameStore } from '@/state/store'
import type { LabelledPlaces } from '@/world/labels/LabelledPlaces'
import { nearestPlace } from '../clues/nearestPlace'
import type { Flat } from './Pigeon'

/** How many refusals at most are players' own. */
const COMMUNITY_SHARE = 0.2
/** World units within which a place is worth a remark. */
const PROXIMITY = 500

/** The last refusals: in a crowd nobody repeats another. */
const recent: string[] = []
const REMEMBERED = 12

/** No. */
export function getRandomPhrase(): string {
  const phrases = getMessageList('rejections.phrases')
  const community = getMessageList('rejections.community')
  const share = Math.min(COMMUNITY_SHARE, community.length / (community.length + phrases.length))
  const choice = phrases.length === 0 || Math.random() < share ? community : phrases
  const phrase = pick(choice.filter((text) => !recent.includes(text))) ?? pick(choice) ?? ''
  recent.push(phrase)
  if (recent.length > REMEMBERED) recent.shift()
  return phrase
}

/** A remark about what lies below, if anything is known of it. */
export function getLocationMessage(
  position: Flat,
  { loadedAreas, loadedLandmarks }: LabelledPlaces,
  { coordUtils }: Pick<GameStore, 'coordUtils'>,
): string | undefined {
  const tile = coordUtils?.tileKeyAt(position.x, position.z) ?? ''
  const places = [...(loadedAreas.get(tile) ?? []), ...(loadedLandmarks.get(tile) ?? [])]
  const { type, category } = nearestPlace(position, places, PROXIMITY) ?? {}
  return pick(getMessageList(`locations.type.${type}`)) ?? pick(getMessageList(`locations.category.${category}`))
}
