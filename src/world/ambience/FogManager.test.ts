/*
 * Runs the fog without a renderer by calling `update` in loops, then reads the results from the
 * scene, where fog and background receive them. The second group skips the manager and calls the
 * colour functions directly with a seeded generator.
 */
import { Color, type FogExp2, PerspectiveCamera, Scene } from 'three'
import { describe, expect, it } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { type Rgb, rgb } from '@/core/cities/values'
import { mulberry32 } from '@/core/prng'
import { FogManager } from './FogManager'
import { COLD_PALETTE, drawMoodColor, isMuddyColor, WARM_PALETTE } from './fogTargets'

/**
 * The city comes first because the constructor reads its fog settings. The background must already
 * be a `Color`: the manager copies into an existing one and doesn't create it.
 */
function startFog() {
  cityManager.setCurrentCity('london')
  const scene = new Scene()
  scene.background = new Color()
  return { scene, fog: new FogManager(scene) }
}

const distance = (a: Rgb, b: Rgb) => Math.hypot(a.r - b.r, a.g - b.g, a.b - b.b)

describe('the fog', () => {
  it('changes its density at the same pace at any frame rate, and returns to its range from any density', () => {
    for (const fps of [30, 60, 144]) {
      const { scene, fog } = startFog()
      // Continues with the same fog, so the times add up to 2, 4.66 and 7.66 s.
      const run = (seconds: number) => {
        for (let i = 0; i < seconds * fps; i++) fog.update(null, 1 / fps)
        return (scene.fog as FogExp2).density
      }
      // The expected values fit a change of 0.0003 per second between 0.001 and 0.002: up to
      // 0.0016, over the peak and back to 0.0016, then through the minimum to 0.0013.
      expect(run(2)).toBeCloseTo(0.0016, 4)
      expect(run(2.66)).toBeCloseTo(0.0016, 4)
      expect(run(3)).toBeCloseTo(0.0013, 4)
      // Far above the range, the first step still rises; after it the direction flips, and a
      // second takes off about 0.0003.
      fog.setFogDensity(0.005)
      expect(run(1)).toBeCloseTo(0.0047, 4)
    }
  })

  it('keeps changing its colour, and the sky has the same colour', () => {
    const { scene, fog } = startFog()
    const targets = new Set<string>()
    for (let i = 0; i < 20_000; i++) {
      fog.update(null, 0.05)
      targets.add(fog.targetFogColor.getHexString())
    }
    expect(targets.size).toBeGreaterThan(5)
    expect(scene.fog?.color).toEqual(scene.background)
    expect(scene.fog?.color.r).toBeCloseTo(fog.fogColor.r ** (1 / 1.1))
  })

  it('takes a new colour when the soulmate comes a quarter nearer, not before', () => {
    const { fog } = startFog()
    // The manager changes its target in place, so without a clone all snapshots would be the same
    // object.
    const target = () => fog.targetFogColor.clone()
    const cold = target()
    fog.setMood(0.2)
    expect(target()).toEqual(cold)
    fog.setMood(0.3)
    expect(target()).not.toEqual(cold)
    const cool = target()
    fog.setFreeCycling(true)
    expect(target()).not.toEqual(cool)
    const free = target()
    // Switching back draws nothing; the free colour stays the target until the fog reaches it or
    // the mood changes quarter.
    fog.setFreeCycling(false)
    expect(target()).toEqual(free)
  })

  it('moves the sky with the camera, and raises it with the city in a dive', () => {
    const { fog, scene } = startFog()
    const camera = new PerspectiveCamera()
    camera.position.set(5, 100, -7)
    fog.update(camera, 0.016, null, 30)
    expect(fog.nebula.mesh.position.toArray()).toEqual([5, 130, -7])
    fog.dispose()
    fog.dispose()
    expect(scene.children).toEqual([])
  })
})

describe('the colours of the fog', () => {
  // Each call restarts the same random sequence, so results differ only through the arguments.
  const draw = (city: Rgb, mood: number, hintStrength: number, cityColorInfluence = 0) => {
    const random = mulberry32(7)
    return Array.from({ length: 200 }, () => {
      const color = new Color()
      drawMoodColor(color, city, { mood, hintStrength, cityColorInfluence }, random)
      return color
    })
  }

  it('get warmer near the soulmate once the player has clues', () => {
    const warmth = (mood: number, hints: number) =>
      draw(rgb(0.5, 0.5, 0.6), mood, hints).reduce((sum, { r, b }) => sum + r - b, 0) / 200
    expect(warmth(0.1, 1)).toBeLessThan(-0.15)
    expect(warmth(0.9, 1)).toBeGreaterThan(0.3)
    expect(Math.abs(warmth(0.9, 0) - warmth(0.1, 0))).toBeLessThan(0.1)
  })

  it('are never muddy: a pale city without a clear colour takes them from the palette', () => {
    for (const color of draw(rgb(0.75, 0.76, 0.78), 0, 0, 0.5))
      expect(Math.min(...COLD_PALETTE.map((entry) => distance(entry, color)))).toBeCloseTo(0)
    for (const color of draw(rgb(0.3, 0.5, 0.8), 0, 0)) expect(isMuddyColor(color)).toBe(false)
  })

  it.each([
    ['greyish', rgb(0.5, 0.5, 0.6), true],
    ['dark', rgb(0.3, 0.1, 0.2), true],
    ['greenish', rgb(0.3, 0.6, 0.35), true],
    ['brownish', rgb(0.6, 0.4, 0.35), true],
    ['deep blue', rgb(0.3, 0.4, 0.8), false],
    ['the warmest hint', WARM_PALETTE[9] as Rgb, false],
  ])('%s', (_, color, isMuddy) => expect(isMuddyColor(color)).toBe(isMuddy))
})
