import { GameConstants } from '@/core/GameConstants'
import type { SectionRange, WorldBounds } from '@/core/GridCoverage'
import type { Random } from '@/core/prng'
import { parseSectionKey, sectionKey } from '@/core/tileMaths'
import type { Soulmate } from '../messages'

const SIZE = GameConstants.GRID.POINT_WIDTH
/** Smallest distance between the soulmate's home and the edge of the world, in sections. */
const MARGIN = 2
/** Highest speed along each axis, in units per second. */
const MAX_SPEED = 10
const TURN_CHANCE = 0.01 // per step

/** The soulmate's record before it has a place in the world. */
export const unplacedSoulmate = (): Soulmate => ({
  gridKey: '0,0',
  x: 0,
  y: 50,
  z: 0,
  velocityX: 0,
  velocityZ: 0,
  found: false,
  foundBy: '',
  seq: 0,
})

const randomSpeed = (random: Random) => 2 * MAX_SPEED * (random() - 0.5)

/** Puts the soulmate into a random section. Keep the order of the random numbers: each seed stands for one place. */
export function placeSoulmate({ minGX, maxGX, minGZ, maxGZ }: SectionRange, random: Random): Soulmate {
  const gx = drawInside(minGX, maxGX, random)
  const gz = drawInside(minGZ, maxGZ, random)
  return {
    ...unplacedSoulmate(),
    gridKey: sectionKey(gx, gz),
    x: (gx + random()) * SIZE,
    y: 75 + 50 * random(),
    z: (gz + random()) * SIZE,
    velocityX: randomSpeed(random),
    velocityZ: randomSpeed(random),
  }
}

function drawInside(min: number, max: number, random: Random): number {
  const margin = max - min < 2 * MARGIN ? 0 : MARGIN
  const choices = max - min - 2 * margin + 1
  return min + margin + Math.min(choices - 1, Math.floor(random() * choices)) // the generator may return 1
}

/** Moves the soulmate by `dt` seconds. It stays in the world, and within half a section of its home section. */
export function wander(soulmate: Soulmate, world: WorldBounds, random: Random, dt: number): void {
  const { gx, gz } = parseSectionKey(soulmate.gridKey)
  const x = bounce(soulmate.x, soulmate.velocityX, gx, world.min_x, world.max_x, dt)
  const z = bounce(soulmate.z, soulmate.velocityZ, gz, world.min_z, world.max_z, dt)
  Object.assign(soulmate, { x: x.place, velocityX: x.speed, z: z.place, velocityZ: z.speed })
  if (random() < TURN_CHANCE) {
    soulmate.velocityX = randomSpeed(random)
    soulmate.velocityZ = randomSpeed(random)
  }
  soulmate.seq++
}

function bounce(place: number, speed: number, section: number, worldMin: number, worldMax: number, dt: number) {
  const min = Math.max((section - 0.5) * SIZE, worldMin)
  const max = Math.min((section + 1.5) * SIZE, worldMax)
  const next = place + speed * dt
  if (next < min) return { place: min, speed: Math.abs(speed) }
  if (next > max) return { place: max, speed: -Math.abs(speed) }
  return { place: next, speed }
}
