import { pick } from '@/core/prng'
import { getMessageList } from '@/i18n/i18n'
import type { GameStore } from '@/state/store'
import type { LabelledPlaces } from '@/world/labels/LabelledPlaces'
import { nearestPlace } from '../clues/nearestPlace'
import type { Flat } from './Pigeon'

/** Largest share of refusals that are phrases of the community. */
const COMMUNITY_SHARE = 0.2
/** Distance within which a pigeon remarks on a place, in world units. */
const PROXIMITY = 500

/** The last refusals, which aren't repeated for a while. */
const recent: string[] = []
const REMEMBERED = 12

/** Random refusal of a pigeon that isn't the soulmate. */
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

/** Whether a pigeon is saying the same at the moment. `texts` are those on the screen. */
export const isBeingSaid = (words: string | undefined, texts: readonly { readonly words: string }[]): boolean =>
  texts.some((text) => text.words === words)

/** Random remark about the nearest place below a pigeon; undefined if there is none. */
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
