import { isMobile } from '@/core/device/DevicePerformance'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import type { City } from '../City'
import { headingOf, isSectionKept, type StreamingProfile, sectionsToCreate } from './chooseSections'

/**
 * Creates the sections around and ahead of the bird, and removes those that it has left behind. Does nothing until the
 * bird enters another tile.
 */
export function streamAround(position: { x: number; z: number }, facing: { x: number; z: number }, city: City) {
  const gx = Math.floor(position.x / city.config.tileSize)
  const gz = Math.floor(position.z / city.config.tileSize)
  if (gx === city.currentGridX && gz === city.currentGridZ) return
  const own = { gx, gz }
  const heading = headingOf(facing)
  const profile = profileFor(city)
  // New sections are created first, so that their loading starts before the old ones are removed.
  for (const place of sectionsToCreate(own, heading, profile)) city.createGridSection(place.gx, place.gz)
  for (const section of city.gridSections.values()) {
    if (!isSectionKept(section, own, heading, profile)) city.removeGridSection(section.gx, section.gz)
  }
  city.currentGridX = gx
  city.currentGridZ = gz
}

/** Which sections to load with the current graphics quality, which may change during a flight. */
function profileFor({ around, extra }: Pick<City, 'around' | 'extra'>): StreamingProfile {
  const reach = around + extra
  if (!isMobile()) return { around, rowsAhead: extra, rowsBehind: around, reach, strict: false }
  return { around, rowsAhead: 0, rowsBehind: getInitialGraphicsQuality() === 'low' ? 0 : 1, reach, strict: true }
}
