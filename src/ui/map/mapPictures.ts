import { cityManager } from '@/core/CityManager'
import { fileAddress } from '@/core/fileAddress'
import { getProceduralOverviewUrl, getProceduralPreviewTileUrl, proceduralPreviewState } from '@/procgen/registry'

/** A generated city is drawn while the game runs: whoever asks in a computation hears when there is more. */
function isGenerated(): boolean {
  void proceduralPreviewState.version
  return cityManager.currentCity === 'procedural'
}

/** Of one tile; null until there is one. */
export const tilePicture = (tileKey: string): string | null =>
  isGenerated() ? getProceduralPreviewTileUrl(tileKey) : cityManager.getAssetPath('maps', `${tileKey}.webp`)

/** Of the whole city, from edge to edge. */
export const cityPicture = (): string | null =>
  isGenerated() ? getProceduralOverviewUrl() : fileAddress(`maps-overview/${cityManager.currentCity}.webp`)
