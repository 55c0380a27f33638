/*
 * Follows the module's one current city through a single sequence of calls. Each step builds on
 * the state left by the one before, so their order matters.
 */
import { expect, test, vi } from 'vitest'
import { getDateLandmarkPosition, loadDateLandmarkPositions, setProceduralDateLandmarks } from './dateLandmarks'

const pigeon = 'custom/The Pigeon'

test('a generated city has its own positions, and others come from files', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(getDateLandmarkPosition(pigeon)).toBeNull()

  setProceduralDateLandmarks('procedural', { [pigeon]: [1, 2, 3, 4] })
  expect(getDateLandmarkPosition(pigeon)).toBeNull() // no city is loaded yet
  await loadDateLandmarkPositions('procedural')
  expect(getDateLandmarkPosition(pigeon)).toEqual([1, 2, 3, 4])
  expect(getDateLandmarkPosition('custom/Another')).toBeNull()

  // New positions for the current generated city apply without another load.
  setProceduralDateLandmarks('procedural', { [pigeon]: [5, 6, 7, 8] })
  expect(getDateLandmarkPosition(pigeon)).toEqual([5, 6, 7, 8])
  // An empty name keeps the current city.
  await loadDateLandmarkPositions('')
  expect(getDateLandmarkPosition(pigeon)).toEqual([5, 6, 7, 8])
  expect(warn).not.toHaveBeenCalled()

  // A second request during loading shares the first promise, hence the single warning below. The
  // failed load still resolves, and leaves a city without positions.
  const loading = loadDateLandmarkPositions('atlantis')
  expect(loadDateLandmarkPositions('atlantis')).toBe(loading)
  await loading
  expect(getDateLandmarkPosition(pigeon)).toBeNull()
  expect(warn).toHaveBeenCalledOnce()
  expect(warn.mock.lastCall?.[0]).toBe('Date landmark positions unavailable for atlantis:')
})
