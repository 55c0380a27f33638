import { Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { clamp } from '@/core/maths'
import { tileLocalToLonLat } from '@/core/tileMaths'
import { createLampModel } from './lampModels'
import { readRoads } from './loadRoads'
import { placeLampsForRoad } from './placeLamps'
import { createRoad, findOnRoad, type Road } from './Road'
import { canAffordLamps, RoadLamps } from './RoadLamps'
import { RoadTraffic } from './RoadTraffic'

const SIDE = 10_000
const tile = { minX: 0, maxX: SIDE, minZ: 0, maxZ: SIDE }
const world = { min_x: 0, max_x: SIDE, min_z: 0, max_z: SIDE }

beforeEach(() => {
  vi.spyOn(cityManager, 'getWorldBounds').mockReturnValue(world)
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

/** A road that leads east from (x, z). */
function street(length: number, x = 1000, z = 1000, type = 'residential'): Road {
  const line = [0, 0.3, 1].map((share) => ({ x: x + share * length, z }))
  const road = createRoad(type, line, tile)
  if (!road) throw new Error('too short')
  return road
}

describe('street files', () => {
  const frame = { zoom: 14, baseTileX: 8180, baseTileY: 5443, tileSize: 1523 }
  const at = (x: number, z: number) => tileLocalToLonLat(x, z, 14, 8182, 5444)
  const item = {
    type: 'primary',
    coordinates: [at(-100, 0), at(0, 0), at(0, 50)],
    tile_metadata: { tile_x: 8182, tile_y: 5444 },
  }

  it('become lines on the ground', () => {
    const [road] = readRoads({ streets: [item] }, frame)
    expect([...road.points].map(Math.round)).toEqual([3708, 2285, 3808, 2285, 3808, 2335])
    expect([...road.cumulativeDist].map(Math.round)).toEqual([0, 100, 150])
    expect(road.tileRect).toMatchObject({ minX: 2 * 1523, maxZ: 2 * 1523 })
  })

  it('may contain entries that are no roads', () => {
    const odd = [
      { ...item, coordinates: [at(0, 0)] },
      { ...item, coordinates: undefined },
      { ...item, coordinates: [at(0, 0), at(0, 4)] },
      { ...item, tile_metadata: { tile_x: 8182, tile_y: null } },
      { ...item, tile_metadata: undefined },
    ]
    expect(readRoads([...odd, item], frame)).toHaveLength(1)
    for (const nothing of [null, {}, []]) expect(readRoads(nothing, frame)).toEqual([])
  })
})

describe('traffic', () => {
  const bird = new Vector3(1500, 100, 1000)
  const carsOn = (traffic: RoadTraffic) =>
    [...traffic.tileRoads.values()].flat().map(({ road, cars }) => ({ road, cars }))

  it.each([
    ['residential', 30, 0],
    ['residential', 31, 1],
    ['living_street', 166, 1],
    ['primary_link', 250, 3],
    ['footway', 900, 0],
  ])('on a road of class %s and %i metres: %i cars', (type, length, cars) => {
    const traffic = new RoadTraffic()
    traffic.onTileLoaded('tile', [street(length, 1000, 1000, type)])
    traffic.update(0.1, bird)
    expect(traffic.carData).toHaveLength(cars)
  })

  it('drives along its street, round every bend, and never leaves it', () => {
    const line = [0, 40, 80, 120].map((x, i) => ({ x: 1000 + x, z: 1000 + 40 * (i % 2) }))
    const zigzag = createRoad('residential', line, tile) as Road
    const traffic = new RoadTraffic()
    traffic.onTileLoaded('tile', [zigzag])
    traffic.update(0, bird)
    const [car] = traffic.carData
    const bends = new Set<number>()
    for (let i = 0; i < 2000; i++) {
      traffic.update(0.02, bird)
      const driven = traffic.lights.uniforms.time.value - car.start
      const x = car.x + car.dx * car.direction * car.speed * driven
      const z = car.z + car.dz * car.direction * car.speed * driven
      const t = car.t + car.tPerSecond * driven
      const at = { x: 0, z: 0, dx: 0, dz: 0, segment: 0 }
      findOnRoad(zigzag, clamp(t, 0, 1) * zigzag.totalLength, at)
      expect(Math.hypot(x - at.x, z - at.z)).toBeLessThan(2) // it may cross a bend by a few steps
      bends.add(at.segment)
    }
    expect(bends.size).toBe(3)
  })

  it('never leaves a street near the bird dark, however few cars there are', () => {
    const traffic = new RoadTraffic()
    traffic.updateConfig('maxCars', 60)
    traffic.updateConfig('cullDistance', 1000)
    const streets = Array.from({ length: 90 }, (_, i) => street(1000, 1000, 100 * i))
    traffic.onTileLoaded('north', streets.slice(0, 45))
    traffic.onTileLoaded('south', streets.slice(45))
    const flying = new Vector3(1500, 100, 0)
    let most = 0
    for (; flying.z < 9000; flying.z += 5) {
      traffic.update(0.1, flying)
      traffic.update(0, flying)
      most = Math.max(most, traffic.carData.length)
      const dark = carsOn(traffic).filter(({ road, cars }) => !cars && Math.abs(road.bounds.minZ - flying.z) < 800)
      expect(dark).toEqual([])
    }
    expect(most).toBe(60)
  })

  it('is removed with its tile', () => {
    const traffic = new RoadTraffic()
    traffic.onTileLoaded('tile', [street(500)])
    traffic.update(0.1, bird)
    traffic.update(0.1, bird)
    expect(traffic.lights.count).toBeGreaterThan(0)
    traffic.onTileUnloaded('tile')
    traffic.update(0.1, bird)
    expect([traffic.carData.length, traffic.lights.count]).toEqual([0, 0])
  })

  it('has fewer cars on a weak device', () => {
    vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ graphicsQuality: 'low' }) })
    const traffic = new RoadTraffic()
    traffic.onTileLoaded('tile', [street(1000)])
    traffic.update(0.016, bird)
    expect(traffic.carData).toHaveLength(4)
  })
})

describe('lamps', () => {
  it('stand alternately on both sides of a street, and reach over it', () => {
    const lamps = placeLampsForRoad(street(100), world)
    expect(lamps.map(({ x }) => x)).toEqual([1030, 1090])
    const sides = lamps.map(({ z }) => z - 1000)
    expect(sides[0] * sides[1]).toBeLessThan(0)
    lamps.forEach(({ rotY }, i) => {
      expect(Math.abs(Math.abs(sides[i]) - 5.5)).toBeLessThan(0.41)
      const armAcross = -Math.sin(rotY) // where the lamp's +x points after the turn
      expect(armAcross).toBeCloseTo(-Math.sign(sides[i]))
    })
  })

  it.each([
    ['residential', 40, 0],
    ['residential', 43, 1],
    ['service', 900, 0],
    ['primary_link', 900, 0],
  ])('on a road of class %s and %i metres: %i', (type, length, lamps) =>
    expect(placeLampsForRoad(street(length, 1000, 1000, type), world)).toHaveLength(lamps),
  )

  it('stand on their own tile only, and inside the city', () => {
    expect(placeLampsForRoad(street(600, SIDE - 300), world).every(({ x }) => x < SIDE)).toBe(true)
    expect(placeLampsForRoad(street(600), { ...world, max_x: 1300 })).toHaveLength(5)
  })

  it('are fewer in small streets where there would be too many, but missing nowhere', () => {
    const lamps = new RoadLamps()
    const streets = Array.from({ length: 100 }, (_, i) =>
      street(600, 1000, 100 * i + 50, i % 10 ? 'residential' : 'primary'),
    )
    lamps.onTileLoaded('tile', streets)
    const places = (lamps.tileLamps.get('tile') ?? []).flatMap(({ matrices }) => [...matrices])
    expect(places).toHaveLength(16 * 420)
    const onStreet = streets.map(() => 0)
    for (let z = 14; z < places.length; z += 16) onStreet[Math.floor(places[z] / 100)]++
    expect(onStreet.filter((_, i) => i % 10 === 0)).toEqual(Array(10).fill(12))
    expect(Math.min(...onStreet)).toBeGreaterThan(1)
    lamps.onTileUnloaded('tile')
    expect(lamps.container.groups.size).toBe(0)
  })

  it('are only shown on fast devices', () => {
    expect(canAffordLamps()).toBe(true)
    vi.stubGlobal('location', { search: '?mobile=1' })
    expect(canAffordLamps()).toBe(false)
    vi.unstubAllGlobals()
    vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ graphicsQuality: 'low' }) })
    expect(canAffordLamps()).toBe(false)
  })

  it('have a model for each city', () => {
    const cities = ['london', 'london-abridged', 'paris', 'nyc', 'procedural', 'tokyo', 'amsterdam']
    const heights = cities.map((city) => {
      const model = createLampModel(city, 5)
      model.computeBoundingBox()
      return Math.round(10 * (model.boundingBox?.max.y ?? 0)) / 10
    })
    expect(heights).toEqual([11.5, 11.5, 12.9, 13, 13, 10.5, 11.2])
  })
})
