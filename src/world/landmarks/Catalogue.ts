import type { Landmarks } from '@/core/cities/types'
import { normalizeLandmarkName } from '../landmarkNames'

/** "landmark_way_204068874", with a number behind when the name stood there before. */
const BY_REFERENCE = /^landmark_(way|relation|node)_(\d+)(?:_\d+)?$/
const BY_NAME = /landmark_(.*)$/

/** Recognises a city's landmarks by the names of their meshes: by reference, or as the map calls them. */
export class LandmarkCatalogue {
  readonly #byName: Map<string, string>

  constructor(readonly landmarks: Landmarks) {
    this.#byName = new Map(
      Object.entries(landmarks).map(([reference, name]) => [normalizeLandmarkName(name), reference]),
    )
    this.#byName.delete('') // names without Latin letters can't be told apart
  }

  /** "way/204068874"; null for a mesh that is none of the landmarks. */
  referenceOf(meshName: string): string | null {
    const name = meshName.toLowerCase()
    const [, type, id] = BY_REFERENCE.exec(name) ?? []
    if (!type) return this.#byName.get(normalizeLandmarkName(BY_NAME.exec(name)?.[1])) ?? null
    const reference = `${type}/${id}`
    return reference in this.landmarks ? reference : null
  }
}
