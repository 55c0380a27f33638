import type { Landmarks } from '@/core/cities/types'
import { normalizeLandmarkName } from '../landmarkNames'

/** Mesh names such as "landmark_way_204068874", with a number at the end if the name occurs more than once. */
const BY_REFERENCE = /^landmark_(way|relation|node)_(\d+)(?:_\d+)?$/
const BY_NAME = /landmark_(.*)$/

/**
 * Recognises the landmarks of a city by the names of their meshes, which contain the reference in the map data or the
 * landmark's name.
 */
export class LandmarkCatalogue {
  readonly #byName: Map<string, string>

  constructor(readonly landmarks: Landmarks) {
    this.#byName = new Map(
      Object.entries(landmarks).map(([reference, name]) => [normalizeLandmarkName(name), reference]),
    )
    this.#byName.delete('') // names without Latin letters can't be told apart
  }

  /** Reference of the landmark that a mesh belongs to, such as "way/204068874". Null if it belongs to none. */
  referenceOf(meshName: string): string | null {
    const name = meshName.toLowerCase()
    const [, type, id] = BY_REFERENCE.exec(name) ?? []
    if (!type) return this.#byName.get(normalizeLandmarkName(BY_NAME.exec(name)?.[1])) ?? null
    const reference = `${type}/${id}`
    return reference in this.landmarks ? reference : null
  }
}
