import { Box3, BufferAttribute, BufferGeometry, MathUtils, Vector3 } from 'three'
import { getCityConfig } from '@/core/cities'
import { latLonToWorld } from '@/core/tileMaths'
import { readSketch } from '../cities/ground/sketch'
import { buildLandmark } from '../cities/landmarkShapes'
import { type MapCityId, mapCityIds, type SketchLandmark } from '../cities/landmarks'
import { writeTile } from '../cities/tiles/writeTile'

export interface LandmarkModel {
  path: string
  city: MapCityId
  landmark: SketchLandmark
  /** Where the game puts the model, metres. */
  world: { x: number; z: number }
  /** Factor by which the game scales the model. The file holds the landmark divided by it. */
  scale: number
  /** Degrees by which the game turns the model about the vertical. The file holds the landmark turned back by them. */
  rotation: number
  /** Whether the game centres the model on the landmark's mesh in the tile, which it replaces. */
  isCentred: boolean
}

/** Every landmark for which a city's record names a model. */
export const landmarkModels: LandmarkModel[] = mapCityIds.flatMap((city) => {
  const { customModels = {}, staticModels = [] } = getCityConfig(city)
  const { landmarks, frame } = readSketch(city)
  const entries = [
    ...Object.entries(customModels).map(([key, model]) => ({ key, model, isCentred: true })),
    ...staticModels.map((model) => ({ key: model.osmRef ?? `custom/${model.name}`, model, isCentred: false })),
  ]
  return entries.map(({ key, model, isCentred }) => {
    const landmark = landmarks.find((known) => known.key === key)
    if (!landmark) throw new Error(`${city} has a model for ${key}, which is none of its landmarks`)
    const world = isCentred ? { x: landmark.x, z: landmark.z } : latLonToWorld(frame, landmark)
    const { scale = 1, rotation = 0 } = model
    return {
      path: model.model.slice(2),
      city,
      landmark,
      world,
      scale,
      rotation,
      isCentred,
    }
  })
})

/** A landmark's geometry as it stands in the city, in metres from its position. */
export function standingGeometry({ landmark, isCentred }: LandmarkModel): BufferGeometry {
  const { position, normal, uv, uv1, index } = buildLandmark(landmark)
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('normal', new BufferAttribute(normal, 3))
    .setAttribute('uv', new BufferAttribute(uv, 2))
    .setAttribute('uv1', new BufferAttribute(uv1 as Float32Array, 2))
    .setIndex(new BufferAttribute(index, 1))
  if (!isCentred) return geometry
  const { x, z } = new Box3().setFromArray(position).getCenter(new Vector3())
  return geometry.translate(-x, 0, -z)
}

export function writeModel(model: LandmarkModel): Promise<Uint8Array> {
  const geometry = standingGeometry(model)
    .rotateY(-MathUtils.degToRad(model.rotation))
    .scale(1 / model.scale, 1 / model.scale, 1 / model.scale)
  const array = (name: string) => geometry.getAttribute(name).array as Float32Array
  const part = {
    ...{ name: 'landmark', material: 'gold', solid: false },
    ...{ position: array('position'), normal: array('normal'), uv: array('uv'), uv1: array('uv1') },
    index: geometry.index?.array as Uint32Array,
  }
  return writeTile([part], { x: 0, z: 0 })
}
