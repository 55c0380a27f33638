import { expect, test } from 'vitest'
import { driftOpacity, followPigeon, glide, keepInside, newDrift } from './clueDrift'

const page = { width: 1000, height: 500 }
const text = { width: 200, height: 40 }

test('a clue follows its pigeon to the outer part of the window, glides on and stays readable', () => {
  const drift = newDrift()
  followPigeon(drift, { x: 500, y: 250 }, page, 0)
  followPigeon(drift, { x: 840, y: 250 }, page, 16)
  expect(drift).toMatchObject({ x: 840, detachedAt: null })
  followPigeon(drift, { x: 860, y: 250 }, page, 32)
  expect(drift).toMatchObject({ x: 860, velocityX: 6, detachedAt: 32 })
  for (let i = 0; i < 300; i++) {
    followPigeon(drift, { x: 0, y: 0 }, page, 50)
    glide(drift, 0.1)
    keepInside(drift, text, page)
  }
  expect(drift.scale).toBe(1.4)
  expect(drift.x).toBeCloseTo(1000 - 140 - 8)
  expect(driftOpacity(drift, 32 + 750)).toBe(0.5)
})

test('a clue whose pigeon is out of sight waits in the corner', () => {
  const drift = newDrift(1)
  followPigeon(drift, null, page, 0)
  glide(drift, 0.1)
  keepInside(drift, text, page)
  expect(drift).toMatchObject({ x: 108, y: 28, scale: 1 })
})
