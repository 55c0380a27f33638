/*
 * Checks the view's depth test and projection with triangles whose result can be worked out by
 * hand, then renders both menu backgrounds at a twelfth of their size and compares the brightness
 * of their top and bottom.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { compositions, menuBackground } from './menuBackground'
import { View } from './View'

test('the nearest of several triangles is seen', () => {
  const view = new View(40, 40, { eye: new Vector3(0, 10, 0), turn: 90, dip: 0, height: 90 })
  const wall = (x: number, half: number) => [x, 10 - half, -half, x, 10 - half, half, x, 10 + half, 0]
  // The last triangle is behind the eye and must not appear, however large it is.
  view.draw([...wall(30, 20), ...wall(10, 2), ...wall(-10, 90)])
  expect([view.seen[20 * 40 + 20], view.seen[30 * 40 + 20], view.seen[0]]).toEqual([1, 0, -1])
  expect(1 / view.nearness[20 * 40 + 20]).toBeCloseTo(10)
  // The focus is 20 pixels here, so 15 m sideways at depth 30 shifts the point 10 pixels from the
  // middle.
  expect(view.project(30, 10, -15).map(Math.round)).toEqual([30, 20, 30])
})

test.each(['wide', 'upright'] as const)('%s: a bright sky, and quiet where the menu lies', async (name) => {
  const { width, height } = compositions[name]
  const canvas = createCanvas(width / 12, height / 12)
  const context = canvas.getContext('2d')
  context.drawImage(await loadImage(await menuBackground(name, 1 / 12)), 0, 0)
  const brightness = (from: number, to: number) => {
    const { data } = context.getImageData(0, from * canvas.height, canvas.width, (to - from) * canvas.height)
    // Green alone stands in for brightness: it is the second of four bytes.
    return data.reduce((sum, value, i) => sum + (i % 4 === 1 ? value : 0), 0) / (data.length / 4)
  }
  expect(brightness(0.7, 1)).toBeLessThan(120)
  expect(brightness(0, 0.3)).toBeGreaterThan(160)
})
