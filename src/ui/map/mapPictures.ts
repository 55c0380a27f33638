import { cityManager } from '@/core/CityManager'
import { fileAddress } from '@/core/fileAddress'
import { getProceduralOverviewUrl, getProceduralPreviewTileUrl, proceduralPreviewState } from '@/procgen/registry'

/**
 * Whether the city is generated. Computed values that call this are updated when more of its pictures have been drawn.
 */
function isGenerated(): boolean {
  void proceduralPreviewState.version
  return cityManager.currentCity === 'procedural'
}

/** Address of the picture of a tile. Null until there is one. */
export const tilePicture = (tileKey: string): string | null =>
  isGenerated() ? getProceduralPreviewTileUrl(tileKey) : cityManager.getAssetPath('maps', `${tileKey}.webp`)

/** Address of the picture of the whole city, from edge to edge. Null until there is one. */
export const cityPicture = (): string | null =>
  isGenerated() ? getProceduralOverviewUrl() : fileAddress(`maps-overview/${cityManager.currentCity}.webp`)
