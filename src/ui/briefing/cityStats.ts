import { cityConfigs } from '@/core/cities'
import type { CatalogueCity } from '@/core/cityCatalogue'
import { writeNumber } from '@/core/writeNumber'
import { estimatedPigeons } from '@/ui/pigeonEstimate'

interface Stat {
  /** Text key of the label, under "instructions". */
  label: 'size' | 'pigeons' | 'landmarks' | 'streets' | 'tileLabel'
  value: string
}

/**
 * The figures that the briefing shows for a city. Those of a generated city are question marks, and `streets` is null
 * where streets aren't counted.
 */
export function cityStats({ key, procedural, tilesX, tilesY }: CatalogueCity, streets: string | null): Stat[] {
  const { worldAreaSqm, totalLandmarks } = cityConfigs[key].validation
  const known = (value: string) => (procedural ? '?' : value)
  return [
    { label: 'size', value: `${known((worldAreaSqm / 1e6).toFixed(1))} km²` },
    { label: 'pigeons', value: known(estimatedPigeons(cityConfigs[key])) },
    { label: 'landmarks', value: known(totalLandmarks ? writeNumber(totalLandmarks) : '--') },
    ...(streets ? [{ label: 'streets', value: streets } as const] : []),
    { label: 'tileLabel', value: known(String(tilesX * tilesY)) },
  ]
}
