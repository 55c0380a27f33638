import { cityManager } from '@/core/CityManager'

/** A roof to land on. World units. */
export interface Roof {
  id: string
  x: number
  z: number
}

/** Of the current city. None where nobody has listed them. */
export async function loadRoofs(): Promise<readonly Roof[]> {
  try {
    const answer = await fetch(cityManager.getAssetPath('tiles', 'rooftops.json'))
    const roofs: unknown = answer.ok && (await answer.json())
    return Array.isArray(roofs) ? roofs : []
  } catch {
    return []
  }
}
