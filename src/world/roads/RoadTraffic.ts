import type { Group, Vector3 } from 'three'
import { cityManager } from '@/core/CityManager'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import { mix } from '@/core/maths'
import type { Rect } from '@/procgen/geometry2d'
import { sampleHeightmapWorld, type TileHeights } from '../heights/HeightmapManager'
import { STREET_LEVEL_Y } from '../levels'
import { CarLights } from './CarLights'
import { findOnRoad, type Road, type RoadPlace } from './Road'
import { type Street, shareCars } from './shareCars'

const TRAFFIC_ROAD_TYPES = new Set([
  ...['motorway', 'trunk', 'primary', 'secondary', 'tertiary'].flatMap((type) => [type, `${type}_link`]),
  ...['residential', 'living_street', 'unclassified', 'service'],
])

const config = {
  /** Number of cars per kilometre of road. */
  carsPerKm: 12,
  /** Speeds are metres per second. */
  minSpeed: 8,
  maxSpeed: 20,
  /** Width of a headlight's glow in metres. */
  lightSize: 8,
  /** Largest number of cars in the whole city. */
  maxCars: 2000,
  /** Cars farther away from the camera are not drawn, in metres. */
  cullDistance: 1200,
  /** Share of a road at either end over which lights grow and shrink. */
  fadeStartDistance: 0.25,
}
const lowQuality: Partial<typeof config> = { carsPerKm: 4, maxCars: 700, cullDistance: 900 }

/** Roads up to this length have no cars, in metres. */
const SHORTEST = 30
/** Seconds between two updates of all cars. In between they move straight on, by a metre at the most. */
const STEP = 0.05
/** Seconds between two searches for nearby streets. */
const SEARCH_INTERVAL = 1
/**
 * How far the search for streets reaches beyond `cullDistance`, in metres: the bird flies on until the next search.
 */
const SEARCH_MARGIN = 60

/** Width of the zone before `cullDistance` in which the lights of cars grow from nothing, in metres. */
const FADE_ZONE = 150

interface Car extends RoadPlace {
  street: Street
  /** Position along the road, 0 to 1. */
  t: number
  /** Metres per second. */
  speed: number
  /** 1 towards the road's end, -1 towards its start. */
  direction: 1 | -1
  /** Brightness of the lights, 0 to 1. They fade in and out within a second. */
  glow: number
  /** Whether the car fades out, because another street needs it more. */
  isLeaving: boolean
}

/**
 * The cars around the bird, visible by their head and tail lights. As the bird flies on, cars from streets behind it
 * are used on the streets ahead.
 */
export class RoadTraffic {
  readonly config: typeof config
  readonly lights: CarLights
  readonly container: Group
  readonly tileRoads = new Map<string, readonly Street[]>()
  /** All cars on streets. */
  readonly carData: Car[] = []
  /** Cars that wait for a street. */
  readonly #parked: Car[] = []
  readonly #near: Street[] = []
  readonly #world = cityManager.getWorldBounds()
  #sinceStep = 0
  #sinceSearch = SEARCH_INTERVAL

  constructor() {
    const isLow = getInitialGraphicsQuality() === 'low'
    this.config = { ...config, ...(isLow && lowQuality) }
    this.lights = new CarLights(this.config.maxCars)
    this.container = this.lights.container
  }

  /** Changes a setting, for tuning. Changes in the number and speed of cars take effect with new tiles. */
  updateConfig(key: string, value: number): void {
    if (Object.hasOwn(this.config, key)) this.config[key as keyof typeof config] = value
  }

  onTileLoaded(tileKey: string, roads: readonly Road[], heights: TileHeights | null = null): void {
    const streets = roads
      .filter(({ type, totalLength }) => TRAFFIC_ROAD_TYPES.has(type) && totalLength > SHORTEST)
      .map((road) => {
        const room = Math.max(1, Math.floor((road.totalLength / 1000) * this.config.carsPerKm))
        return { road, heights, room, share: 0, cars: 0, distanceSq: 0 }
      })
    this.tileRoads.set(tileKey, streets)
    this.#sinceSearch = SEARCH_INTERVAL
  }

  onTileUnloaded(tileKey: string): void {
    for (const street of this.tileRoads.get(tileKey) ?? []) street.share = 0
    this.tileRoads.delete(tileKey)
  }

  /** Moves all cars by `dt` seconds. */
  update(dt: number, camera: Vector3): void {
    this.#sinceStep += dt
    this.#sinceSearch += dt
    const isSearching = this.#sinceSearch >= SEARCH_INTERVAL
    if (this.#sinceStep < STEP && !isSearching) {
      this.lights.sinceStep.value = this.#sinceStep
      return
    }
    if (isSearching) this.#findStreets(camera)
    this.#drive(this.#sinceStep, camera)
    if (isSearching) this.#fillStreets()
    this.#sinceStep = 0
  }

  dispose(): void {
    this.lights.dispose()
    this.tileRoads.clear()
    this.carData.length = this.#parked.length = this.#near.length = 0
  }

  #findStreets(camera: Vector3): void {
    this.#sinceSearch = 0
    const reachSq = (this.config.cullDistance + SEARCH_MARGIN) ** 2
    for (const street of this.#near) street.share = 0
    let near = 0
    for (const streets of this.tileRoads.values()) {
      if (!streets.length || distanceSqTo(streets[0].road.tileRect, camera) > reachSq) continue
      for (const street of streets) {
        street.distanceSq = distanceSqTo(street.road.bounds, camera)
        if (street.distanceSq < reachSq) this.#near[near++] = street
      }
    }
    this.#near.length = near
    shareCars(this.#near, this.config.maxCars)
  }

  #drive(dt: number, camera: Vector3): void {
    const { carData, lights, config } = this
    lights.clear()
    let driving = 0
    for (const car of carData) {
      const { street } = car
      if (!car.isLeaving && street.cars > street.share) {
        car.isLeaving = true
        street.cars--
      }
      car.glow = car.isLeaving ? car.glow - dt : Math.min(1, car.glow + dt)
      if (car.isLeaving && (car.glow <= 0 || street.share === 0)) {
        this.#parked.push(car)
        continue
      }
      car.t += (car.speed * car.direction * dt) / street.road.totalLength
      if (car.t > 1 || car.t < 0) restart(car)
      carData[driving++] = car
      this.#light(car, camera)
    }
    carData.length = driving
    lights.show(config.lightSize)
  }

  #light(car: Car, camera: Vector3): void {
    const { t, street, direction, speed, glow } = car
    const { fadeStartDistance, cullDistance } = this.config
    const nearEnd = Math.min(1, t / fadeStartDistance, (1 - t) / fadeStartDistance)
    if (nearEnd < 0.01) return
    findOnRoad(street.road, t * street.road.totalLength, car)
    const { x, z, dx, dz } = car
    const { min_x, max_x, min_z, max_z } = this.#world
    if (x < min_x || x > max_x || z < min_z || z > max_z) return
    const y = STREET_LEVEL_Y + sampleHeightmapWorld(x, z, street.heights)
    const distance = Math.sqrt((x - camera.x) ** 2 + (y - camera.y) ** 2 + (z - camera.z) ** 2)
    if (distance >= cullDistance) return
    const nearLimit = Math.min(1, (cullDistance - distance) / FADE_ZONE)
    this.lights.add(x, y, z, dx * direction, dz * direction, glow * nearEnd * nearLimit, speed)
  }

  /** Adds cars to streets that have fewer than they should. The new ones are spread along the street and fade in. */
  #fillStreets(): void {
    for (const street of this.#near) {
      const phase = Math.random()
      for (; street.cars < street.share; street.cars++) {
        const car = this.#parked.pop() ?? this.#createCar(street)
        if (!car) return
        car.street = street
        car.isLeaving = false
        car.glow = 0
        restart(car)
        car.t = (phase + (street.cars + 0.4 * Math.random()) / street.share) % 1
        this.carData.push(car)
      }
    }
  }

  #createCar(street: Street): Car | null {
    if (this.carData.length >= this.config.maxCars) return null
    const { minSpeed, maxSpeed } = this.config
    const speed = mix(minSpeed, maxSpeed, Math.random())
    return { street, speed, direction: 1, t: 0, glow: 0, isLeaving: false, x: 0, z: 0, dx: 0, dz: 0, segment: 0 }
  }
}

const distanceSqTo = ({ minX, maxX, minZ, maxZ }: Rect, { x, z }: Vector3): number =>
  Math.max(minX - x, x - maxX, 0) ** 2 + Math.max(minZ - z, z - maxZ, 0) ** 2

/** Moves a car to one end of its road, or close to it, and lets it drive to the other. */
function restart(car: Car): void {
  car.direction = Math.random() < 0.5 ? 1 : -1
  car.t = 0.1 * Math.random()
  if (car.direction < 0) car.t = 1 - car.t
  car.segment = 0
}
