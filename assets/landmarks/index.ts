/*
 * Maps each output path to its city and a function that makes it, so the builder can list its
 * files at load and do the costly work on request. Models come from `writeModel`. Each city also
 * gets a JSON index of wall keys, and one JSON file of walls per tall model.
 */
import { getCityConfig } from '@/core/cities'
import { hashForcefieldConfig, mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import type { AssetBuilder } from '../builder'
import { byCity } from '../cities/byCity'
import { type MapCityId, mapCityIds, sketchOf } from '../cities/landmarks'
import { landmarkModels, writeModel } from './models'
import { tallModels, wallsKey, writeWalls } from './walls'

const json = (value: unknown) => Buffer.from(JSON.stringify(value))

interface Product {
  city: MapCityId
  make(): Promise<Uint8Array>
}

const files = new Map<string, Product>()
for (const model of landmarkModels) files.set(model.path, { city: model.city, make: () => writeModel(model) })
for (const city of mapCityIds) {
  const models = tallModels.filter((model) => model.city === city)
  const folder = `${getCityConfig(city).assets.tiles.slice(2)}optimized/`
  // The keys come from the same `wallsKey` that names the walls files below, so each key leads to
  // its file. A city without tall models still gets an index, with no keys.
  const index = { configHash: hashForcefieldConfig(mergeForcefieldConfig(city)), keys: models.map(wallsKey) }
  files.set(`${folder}landmark_forcefields_index.json`, { city, make: async () => json(index) })
  for (const model of models) {
    const make = async () => json(await writeWalls(model))
    files.set(`${folder}${wallsKey(model)}_forcefields.json`, { city, make })
  }
}

/** Makes the landmarks that are separate models in the game, and the walls around them that birds bump into. */
export const builder: AssetBuilder = {
  cities: { ...byCity, of: (path) => sketchOf((files.get(path) as Product).city) },
  files: [...files.keys()],
  make: async (path) => (await files.get(path)?.make()) ?? null,
}
