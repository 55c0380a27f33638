/*
 * Checks the path that the substitute for `roundRect` draws, for each form of radii.
 */
import { expect, it, vi } from 'vitest'
import { roundRect } from './roundRect'

it.each([
  [12, 12],
  [[12, 4, 4, 4], 12],
  [[], 0],
  [undefined, 0],
])('rounds all corners alike: %j', (radii, radius) => {
  const path = { moveTo: vi.fn(), arcTo: vi.fn(), closePath: vi.fn() }
  // The function draws on its `this`, so `call` passes the recording mock as the path.
  roundRect.call(path as unknown as CanvasPath, 10, 20, 100, 50, radii)
  expect(path.moveTo).toHaveBeenCalledWith(10 + radius, 20)
  expect(path.arcTo.mock.calls).toEqual([
    [110, 20, 110, 70, radius],
    [110, 70, 10, 70, radius],
    [10, 70, 10, 20, radius],
    [10, 20, 110, 20, radius],
  ])
})
