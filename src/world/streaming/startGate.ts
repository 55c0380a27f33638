import type { City } from '../City'

type Gate = Pick<
  City,
  'gridSections' | 'initialTilesRequired' | 'initialTilesReadyFired' | 'onInitialTilesReady' | 'setInitialTilesRequired'
>

/** Resolves when `count` tiles are loaded. Only one caller may wait at a time. */
export function waitForInitialTiles(city: Gate, count: number): Promise<void> {
  if (countLoaded(city) >= count) return Promise.resolve()
  city.setInitialTilesRequired(count)
  return new Promise((resolve) => {
    city.onInitialTilesReady = resolve
  })
}

export function checkInitialTilesReady(city: Gate): void {
  if (city.initialTilesReadyFired || countLoaded(city) < (city.initialTilesRequired || 1)) return
  city.initialTilesReadyFired = true
  city.onInitialTilesReady?.()
}

function countLoaded({ gridSections }: Gate): number {
  let loaded = 0
  for (const section of gridSections.values()) if (section.loaded) loaded++
  return loaded
}
