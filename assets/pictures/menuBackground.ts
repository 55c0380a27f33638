import { createCanvas, ImageData } from '@napi-rs/canvas'
import { Vector3 } from 'three'
import { mix } from '@/core/maths'
import { Air } from './air'
import { Birds } from './Birds'
import { bloom, develop } from './finish'
import { hash } from './noise'
import { paint } from './painting'
import { Town } from './Town'
import { type Lens, View } from './View'

interface Composition {
  width: number
  height: number
  lens: Lens
  /** Position of the sun: degrees to the right and above the horizon. */
  sun: [turn: number, above: number]
  /**
   * The nearest bird. `across` and `down`: its position from the picture's middle, in heights of the picture. `away`:
   * its distance.
   */
  hero: { across: number; down: number; away: number; turn: number; climb: number; bank: number }
  /** The line along which the other birds fly, from the nearest to the last, measured like `hero`. */
  flight: readonly (readonly [across: number, down: number, away: number])[]
}

const river = (z: number) => 130 + 0.13 * z + 210 * Math.sin(z / 760 - 0.5) * Math.min(1, 0.35 + z / 1800)

export const compositions = {
  wide: {
    width: 1920,
    height: 1080,
    lens: { eye: new Vector3(0, 150, 0), turn: 4, dip: 7, height: 48 },
    sun: [17, 4.5],
    hero: { across: -0.28, down: -0.04, away: 45, turn: 50, climb: 6, bank: -30 },
    flight: [
      [0.13, -0.02, 230],
      [0.28, -0.17, 380],
      [0.5, -0.3, 620],
      [0.78, -0.31, 950],
    ],
  },
  upright: {
    width: 1080,
    height: 1920,
    lens: { eye: new Vector3(0, 165, 0), turn: 9, dip: 4, height: 66 },
    sun: [14, 5],
    hero: { across: -0.06, down: -0.04, away: 62, turn: 50, climb: 6, bank: -30 },
    flight: [
      [0.12, 0.02, 270],
      [0.17, -0.09, 430],
      [0.12, -0.15, 800],
      [0, -0.18, 1200],
    ],
  },
} satisfies Record<string, Composition>

/** Paints the menu's background: dawn over a river, with pigeons in the air. A `scale` below 1 makes it smaller. */
export async function menuBackground(name: keyof typeof compositions, scale = 1): Promise<Buffer> {
  const { lens, sun, hero, flight, ...size }: Composition = compositions[name]
  const [width, height] = [size.width * scale, size.height * scale]
  const view = new View(2 * width, 2 * height, lens)
  const town = new Town(river)
  const birds = new Birds()

  const place = (across: number, down: number, away: number) => {
    const spot = lens.eye.clone().addScaledVector(view.ahead, away)
    const unit = (away * view.height) / view.focus
    return spot.addScaledVector(view.right, across * unit).addScaledVector(view.up, -down * unit)
  }
  birds.add({ ...hero, at: place(hero.across, hero.down, hero.away), size: 1, moment: 0.39 })
  for (const { across, down, away, seed } of flockAlong(flight, hero, (16 * view.focus) / view.height / hero.away)) {
    birds.add({
      at: place(across, down, away),
      turn: 20 + 35 * hash(seed, 4),
      climb: 8 * hash(seed, 5),
      bank: -30 * hash(seed, 6),
      size: 1,
      moment: Math.floor(8 * hash(seed, 7)) / 8,
    })
  }

  view.draw(birds.corners, town.matters.length)
  view.draw(town.corners)
  const exposure = paint({ view, air: new Air(...sun), town, birds })
  bloom(exposure, 0.85, 0.6)
  const canvas = createCanvas(width, height)
  canvas.getContext('2d').putImageData(new ImageData(develop(exposure), width, height), 0, 0)
  return canvas.encode('jpeg', 88)
}

/** Places birds along a line so that none hides another, and none is nearer to the hero than `clear`. */
function flockAlong(way: Composition['flight'], hero: Composition['hero'], clear: number) {
  const birds: { across: number; down: number; away: number; seed: number }[] = []
  for (let seed = 0; seed < 200 && birds.length < 30; seed++) {
    const along = hash(seed, 11) ** 0.8 * (way.length - 1)
    const leg = Math.min(way.length - 2, Math.floor(along))
    const [across, down, away] = way[leg].map((from, i) => mix(from, way[leg + 1][i], along - leg))
    const spot = {
      across: across + 0.09 * (hash(seed, 12) - 0.5),
      down: down + 0.11 * (hash(seed, 13) - 0.5),
      away,
      seed,
    }
    const room = 24 / away
    if (Math.hypot(hero.across - spot.across, hero.down - spot.down) < clear) continue
    if (birds.every((other) => Math.hypot(other.across - spot.across, other.down - spot.down) > room)) birds.push(spot)
  }
  return birds
}
