import { cityManager } from '@/core/CityManager'

/** A roof to land on. World units. */
export interface Roof {
  id: string
  x: number
  z: number
}

/** Where these roofs of the current city are. None where nobody has listed them. */
export async function findRooftops(ids: ReadonlySet<string>): Promise<readonly Roof[]> {
  if (!ids.size) return []
  try {
    const answer = await fetch(cityManager.getAssetPath('tiles', 'rooftops.json'))
    const roofs: unknown = answer.ok && (await answer.json())
    return Array.isArray(roofs) ? roofs.filter(({ id }: Roof) => ids.has(id)) : []
  } catch {
    return []
  }
}
