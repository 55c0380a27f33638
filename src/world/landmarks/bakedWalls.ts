import { cityManager } from '@/core/CityManager'
import { fileAddress } from '@/core/fileAddress'
import type { CityState } from '../CityState'
import { hashForcefieldConfig } from '../collision/forcefieldConfig'
import { fetchForcefields } from '../collision/Walls'

const KEY = /^landmark_[a-z0-9_-]+$/

/**
 * Loads the walls of landmarks that are separate models. Tiles have no meshes for them from which walls could be
 * computed, so the walls come from files that an index lists. They stay for the whole game.
 */
export async function loadLandmarkWalls(city: CityState): Promise<void> {
  const { forcefields, forcefieldConfig } = city
  const folder = `${cityManager.getAssetPath('tiles')}optimized/`
  const keys = await readIndex(`${folder}landmark_forcefields_index.json`, hashForcefieldConfig(forcefieldConfig))
  const files = await Promise.all(keys.map((key) => fetchForcefields(folder + key, forcefieldConfig)))
  if (!city.container) return // the game has ended meanwhile
  forcefields.set(
    '__baked_landmarks__',
    files.flatMap((file) => file?.circles ?? []),
  )
}

/** Reads the keys in the index. Returns none if the index is missing or outdated, or if any key is invalid. */
async function readIndex(url: string, configHash: string): Promise<string[]> {
  try {
    const response = await fetch(fileAddress(url))
    if (!response.ok) return []
    const index = await response.json()
    const isUsable = index.configHash === configHash && index.keys.every((key: string) => KEY.test(key))
    return isUsable ? index.keys : []
  } catch {
    return []
  }
}
