import { PerspectiveCamera, Scene, Vector3 } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import type { WindReport } from '@/core/wind'
import { AmbientParticles } from './AmbientParticles'
import { EdgeBarrier } from './EdgeBarrier'
import { PlaneTrails } from './PlaneTrails'
import { Rain } from './Rain'
import { VolumetricClouds } from './VolumetricClouds'

const device = vi.hoisted(() => ({ isPhone: false, tier: 'high' }))
vi.mock('@/core/device/DevicePerformance', () => ({
  isMobile: () => device.isPhone,
  getPerformanceTier: () => device.tier,
}))

const FRAME = 1 / 60
const storm: WindReport = { angle: 0, strength: 1, direction: 'N', isGusting: false }

afterEach(() => {
  vi.restoreAllMocks()
  device.isPhone = false
})

/** The number of frames until a condition holds, at most those of ten minutes. */
function framesUntil(holds: () => boolean, frame: () => void): number {
  let frames = 0
  for (; frames < 36_000 && !holds(); frames++) frame()
  return frames
}

it('rains now and then, and after a stopped shower the next one comes as usual', () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5) // dry 10 s, wet 20 s, dry 60 s
  const rain = new Rain(new Scene())
  const camera = new PerspectiveCamera()
  const next = (wet: boolean) =>
    framesUntil(
      () => rain.mesh.visible === wet,
      () => rain.update(camera, FRAME, storm, 0),
    ) * FRAME
  expect(next(true)).toBeCloseTo(10, 0)
  expect(next(false)).toBeCloseTo(20 + 3.6, 0) // it fades
  expect(next(true)).toBeCloseTo(60 - 3.6, 0)
  rain.forceRainVisible(false)
  expect(rain.mesh.visible).toBe(false)
  expect(next(true)).toBeCloseTo(20, 0)
  rain.setEnabled(false)
  expect(next(true)).toBe(600)
})

it.each([
  ['low', 150],
  ['medium', 300],
  ['high', 500],
])('draws fewer drops on phones: %s', (tier, drops) => {
  Object.assign(device, { isPhone: true, tier })
  expect(new Rain(new Scene()).mesh.geometry.instanceCount).toBe(drops)
})

it('keeps clouds ahead of a bird that flies on, and around one that sits in a storm', () => {
  const clouds = new VolumetricClouds(new Scene())
  clouds.setEnabled(true)
  const bird = new Vector3(-50, 100, -50)
  const fly = (seconds: number, speed: number) => {
    for (let i = 0; i < seconds * 60; i++) {
      bird.z += speed * FRAME
      clouds.update(bird, FRAME, storm, 0)
    }
    return [...clouds.clouds.values()].filter(({ currentOpacity }) => currentOpacity > 0.3)
  }
  for (let leg = 0; leg < 5; leg++) {
    const ahead = fly(20, 58).filter(({ position }) => position.z + clouds.mesh.position.z > bird.z)
    expect(ahead.length).toBeGreaterThan(5)
  }
  expect(fly(600, 0).length).toBeGreaterThan(10)
  expect(clouds.clouds.size).toBeLessThanOrEqual(81)

  clouds.setEnabled(false)
  expect(fly(1, 58)).toEqual([])
  expect(clouds.mesh.visible).toBe(false)
  clouds.setEnabled(true)
  expect(fly(5, 58).length).toBeGreaterThan(5)
})

it('never removes a visible cloud', () => {
  const clouds = new VolumetricClouds(new Scene())
  clouds.setEnabled(true)
  const bird = new Vector3()
  for (let i = 0; i < 120 * 60; i++) {
    const before = new Map(clouds.clouds)
    clouds.update(bird, FRAME, storm, 0)
    for (const [key, cloud] of before) if (!clouds.clouds.has(key)) expect(cloud.currentOpacity).toBeLessThan(0.1)
  }
})

it('shows contrails after one call, and each aeroplane crosses the whole sky', () => {
  const trails = new PlaneTrails(new Scene())
  const heads = () => trails.planes.map(({ head }) => head.toArray())
  const asleep = heads()
  trails.update(FRAME)
  expect(heads()).toEqual(asleep)

  trails.setActive(true)
  const crossings = new Set(trails.planes)
  for (let i = 0; i < 600 * 60; i++) {
    trails.update(FRAME)
    for (const plane of trails.planes) crossings.add(plane)
  }
  expect(crossings.size).toBeGreaterThan(12)
  expect(crossings.size).toBeLessThan(80)
  expect(trails.mesh.geometry.attributes.position.array.every(Number.isFinite)).toBe(true)

  trails.setActive(false)
  const frames = framesUntil(
    () => !trails.mesh.visible,
    () => trails.update(FRAME),
  )
  expect(frames * FRAME).toBeCloseTo(1.5, 0)
})

it.each([
  ['snow', 0.18, 252],
  ['mist', 0.3, 66],
  ['roseHaze', 0.35, 84],
  ['neonHaze', 0.35, 91],
  ['leaves', undefined, 600],
  ['drizzle', 0, 16],
] as const)('fills the air with %s, which replaces the weather before', (type, density, count) => {
  const scene = new Scene()
  const air = new AmbientParticles(scene)
  air.setAmbient({ type: 'snow' })
  air.setAmbient({ type, density })
  expect(scene.children).toEqual([air.mesh])
  expect(air.mesh?.geometry.instanceCount).toBe(count)
  air.setAmbient({ type: 'frogs' as 'snow' })
  expect(scene.children).toEqual([])
})

it('shows the edge of the world only near it', () => {
  const walls = new EdgeBarrier(new Scene(), { min_x: 0, max_x: 5000, min_z: 0, max_z: 3000 })
  const isSeen = (x: number, z: number) => {
    walls.update(new Vector3(x, 100, z), FRAME, 0)
    return walls.mesh.visible
  }
  expect([isSeen(2500, 1500), isSeen(4500, 1500), isSeen(2500, 100), isSeen(2500, -30)]).toEqual([
    false,
    true,
    true,
    true,
  ])
  walls.setEnabled(false)
  expect(isSeen(2500, 100)).toBe(false)
})
