import { buildType } from '@/core/build'
import type { City } from '../City'
import type { TileSection } from '../tileSection'

const MOST_RETRIES = 3

/**
 * Tries to load a tile again after 1, 2 and 3 seconds, if the player is still near. On phones, whose tiles are stored on
 * the device, it doesn't if the file could not be read: there the section stays empty until it is removed.
 */
export function retryTile({ gx, gz }: TileSection, city: City, isFileRead: boolean): void {
  if (buildType === 'mobile' && !isFileRead) return
  const key = `${gx},${gz}`
  const failures = (city._tileLoadRetries.get(key) ?? 0) + 1
  city._tileLoadRetries.set(key, failures)
  city.removeGridSection(gx, gz)
  if (failures > MOST_RETRIES) return

  const forCity = city.currentCity
  const timer = setTimeout(() => {
    city._tileRetryTimers.delete(timer)
    const { currentGridX, currentGridZ, around, extra } = city
    const away = Math.max(Math.abs(gx - currentGridX), Math.abs(gz - currentGridZ))
    if (city.currentCity === forCity && away <= around + extra) city.createGridSection(gx, gz)
  }, 1000 * failures)
  city._tileRetryTimers.add(timer)
}
