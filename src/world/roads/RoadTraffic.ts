import type { Group, Vector3 } from 'three'
import { getInitialGraphicsQuality } from '@/core/device/graphicsQuality'
import { mix } from '@/core/maths'
import type { Rect } from '@/procgen/geometry2d'
import type { TileHeights } from '../heights/HeightmapManager'
import { Car } from './Car'
import { CarLights } from './CarLights'
import type { Road } from './Road'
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
/** Seconds between two steps, in which cars take the bends that they have reached. Until then they drive straight on. */
const STEP = 0.05
/** Seconds between two searches for nearby streets. */
const SEARCH_INTERVAL = 1
/**
 * How far the search for streets reaches beyond `cullDistance`, in metres: the bird flies on until the next search.
 */
const SEARCH_MARGIN = 60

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
  /** Seconds since the last search for streets. */
  #time = 0
  #nextStep = 0
  #haveTilesChanged = false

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
    this.#haveTilesChanged = true
  }

  onTileUnloaded(tileKey: string): void {
    for (const street of this.tileRoads.get(tileKey) ?? []) street.share = 0
    this.tileRoads.delete(tileKey)
    this.#haveTilesChanged = true
  }

  /** Moves all cars by `dt` seconds. */
  update(dt: number, camera: Vector3): void {
    const { time, eye, cullDistance, fadeStartDistance, lightSize } = this.lights.uniforms
    this.#time += dt
    time.value = this.#time
    eye.value.copy(camera)
    cullDistance.value = this.config.cullDistance
    fadeStartDistance.value = this.config.fadeStartDistance
    lightSize.value = this.config.lightSize
    if (this.#time >= SEARCH_INTERVAL || this.#haveTilesChanged) this.#redistribute(camera)
    else if (this.#time >= this.#nextStep) this.#takeBends()
  }

  dispose(): void {
    this.lights.dispose()
    this.tileRoads.clear()
    this.carData.length = this.#parked.length = this.#near.length = 0
  }

  /** Updates the cars that have reached a bend. */
  #takeBends(): void {
    this.#nextStep = this.#time + STEP
    let haveChanged = false
    for (let i = 0; i < this.carData.length; i++) {
      const car = this.carData[i]
      if (car.due > this.#time) continue
      car.advance(this.#time)
      this.#driveOn(car, i)
      haveChanged = true
    }
    if (haveChanged) this.lights.show(this.carData.length)
  }

  /** Distributes the cars anew among the streets near the camera. */
  #redistribute(camera: Vector3): void {
    for (const car of this.carData) car.advance(this.#time)
    this.#findStreets(camera)
    this.#releaseCars()
    this.#fillStreets()
    this.#haveTilesChanged = false
    this.#time = this.#nextStep = this.lights.uniforms.time.value = 0
    for (let i = 0; i < this.carData.length; i++) this.#driveOn(this.carData[i], i)
    this.lights.show(this.carData.length)
  }

  #driveOn(car: Car, index: number): void {
    car.driveOn(this.#time)
    this.lights.set(index, car)
  }

  #findStreets(camera: Vector3): void {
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

  /** Lets cars fade out where there are too many, and removes those that are dark. */
  #releaseCars(): void {
    const { carData } = this
    let driving = 0
    for (const car of carData) {
      const { street } = car
      if (!car.isLeaving && street.cars > street.share) {
        car.isLeaving = true
        street.cars--
      }
      if (car.isLeaving && (car.glow === 0 || street.share === 0)) this.#parked.push(car)
      else carData[driving++] = car
    }
    carData.length = driving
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
        car.restart()
        car.t = (phase + (street.cars + 0.4 * Math.random()) / street.share) % 1
        this.carData.push(car)
      }
    }
  }

  #createCar(street: Street): Car | null {
    if (this.carData.length >= this.config.maxCars) return null
    const { minSpeed, maxSpeed } = this.config
    const speed = mix(minSpeed, maxSpeed, Math.random())
    return new Car(street, speed)
  }
}

const distanceSqTo = ({ minX, maxX, minZ, maxZ }: Rect, { x, z }: Vector3): number =>
  Math.max(minX - x, x - maxX, 0) ** 2 + Math.max(minZ - z, z - maxZ, 0) ** 2
