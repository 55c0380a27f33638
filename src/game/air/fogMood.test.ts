/*
 * Checks how warmth falls with distance, and what `setFogMood` passes on, using a recorder in
 * place of the fog manager.
 */
import { expect, test } from 'vitest'
import { closeness, setFogMood } from './fogMood'

test('the fog grows warmer towards the soulmate', () => {
  const diagonal = 100
  // The bands end at 12, 35 and 58 for this diagonal, so 57.9 is just inside the last one and 58.1
  // beyond it.
  expect([0, 12, 35, 57.9, 58.1].map((distance) => closeness(distance, diagonal))).toEqual([
    0.95,
    0.75,
    0.4,
    expect.closeTo(0.1),
    0,
  ])
})

test('the fog hints at the soulmate only during the search, and only to players who have gathered clues', () => {
  // Shared by all calls of `hint`: a setter that isn't called leaves the value from the call
  // before.
  const told: Record<string, unknown> = {}
  const tell = (name: string) => (value: unknown) => {
    told[name] = value
  }
  const fog = {
    setFreeCycling: tell('free'),
    setHintStrength: tell('hint'),
    setMood: tell('mood'),
  }
  const search = {
    hasFoundSoulmate: false,
    cluesEnabled: true,
    cluesReceived: 28,
    soulmateGridSection: { x: 5, z: 0 },
    player: { position: { x: 50, y: 100, z: 50 } },
    worldConfig: { world: { min_x: 0, max_x: 10_000, min_z: 0, max_z: 0 } },
  }
  const hint = (changes = {}) => {
    setFogMood(fog, { ...search, ...changes } as never)
    return { ...told }
  }
  // 28 clues give (28 - 8) / (48 - 8) = 0.5.
  expect(hint()).toEqual({ free: false, hint: 0.5, mood: closeness(5, 100) })
  // One clue below the minimum gives -1/40, which is clamped to 0.
  expect(hint({ cluesReceived: 7 })).toMatchObject({ hint: 0 })
  expect(hint({ soulmateGridSection: null })).toMatchObject({ mood: 0 })
  expect(hint({ hasFoundSoulmate: true })).toMatchObject({ free: true })
})
