import type { CityId } from '@/core/cities/types'

/** Cities that are too large for a phone's app, and their folders on the content server. */
export const CITY_PACK_FOLDERS = {
  amsterdam: 'amsterdam',
  paris: 'paris',
  nyc: 'nyc-final',
  tokyo: 'tokyo-final',
  london: 'london-final',
} as const satisfies Partial<Record<CityId, string>>

export type PackCityId = keyof typeof CITY_PACK_FOLDERS
