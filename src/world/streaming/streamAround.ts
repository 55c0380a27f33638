import { isMobile } from '@/core/device/DevicePerformance'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import type { City } from '../City'
import { headingOf, isSectionKept, type StreamingProfile, sectionsToCreate } from './chooseSections'

/** Makes what lies around and ahead of the bird and lets go of what it has left. Only a new tile changes anything. */
export function streamAround(position: { x: number; z: number }, facing: { x: number; z: number }, city: City) {
  const gx = Math.floor(position.x / city.config.tileSize)
  const gz = Math.floor(position.z / city.config.tileSize)
  if (gx === city.currentGridX && gz === city.currentGridZ) return
  const own = { gx, gz }
  const heading = headingOf(facing)
  const profile = profileFor(city)
  // New loads start before the old sections are torn down.
  for (const place of sectionsToCreate(own, heading, profile)) city.createGridSection(place.gx, place.gz)
  for (const section of city.gridSections.values()) {
    if (!isSectionKept(section, own, heading, profile)) city.removeGridSection(section.gx, section.gz)
  }
  city.currentGridX = gx
  city.currentGridZ = gz
}

/** Asked anew at every tile, since the quality may change during a flight. */
function profileFor({ around, extra }: Pick<City, 'around' | 'extra'>): StreamingProfile {
  const reach = around + extra
  if (!isMobile()) return { around, rowsAhead: extra, rowsBehind: around, reach, strict: false }
  return { around, rowsAhead: 0, rowsBehind: getInitialGraphicsQuality() === 'low' ? 0 : 1, reach, strict: true }
}
