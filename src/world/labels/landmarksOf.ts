import type { CustomLandmark, Landmarks } from '@/core/cities/types'
import { latLonToWorld, tileAt, tileKey, type WorldFrame } from '@/core/tileMaths'
import type { Landmark } from './LabelledPlaces'
import { type PlaceRecord, referenceOf } from './PlaceFiles'
import { placeOf } from './streetNames'

/** A landmark that can be discovered. */
export interface LoadedLandmark extends Landmark {
  /** Key of the landmark, such as "way/4002" or "custom/The Pigeon". */
  readonly osmRef: string
  readonly type?: string
  readonly category?: string
}

interface City {
  readonly frame: WorldFrame
  /** The landmarks of the city that can be discovered: a selection of those in the map data. */
  readonly landmarks: Landmarks
  readonly customLandmarks: readonly CustomLandmark[]
}

/**
 * The landmarks in the record of a tile, which may include some of its neighbours, and the custom landmarks on the
 * tile.
 */
export function landmarksOf(key: string, record: PlaceRecord, city: City): LoadedLandmark[] {
  const { frame, landmarks, customLandmarks } = city
  const known = record.landmarks.flatMap((item): LoadedLandmark[] => {
    const osmRef = referenceOf(item)
    if (!osmRef || !item.name || !item.center || !Object.hasOwn(landmarks, osmRef)) return []
    const { name, type, category } = item
    return [{ name, osmRef, type, category, worldPosition: placeOf(frame, item.center, item) }]
  })
  const custom = customLandmarks.filter((place) => {
    const { x, y } = tileAt(frame.zoom, place)
    return tileKey(frame.zoom, x, y) === key
  })
  return [
    ...known,
    ...custom.map(({ name, ...place }) => ({
      name,
      osmRef: `custom/${name}`,
      type: 'custom',
      category: 'custom',
      worldPosition: latLonToWorld(frame, place),
    })),
  ]
}
