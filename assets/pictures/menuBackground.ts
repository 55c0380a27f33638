import { createCanvas, ImageData } from '@napi-rs/canvas'
import { Vector3 } from 'three'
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
  /** Degrees to the right and above the horizon. */
  sun: [turn: number, above: number]
  /** The hero, in the picture: across and down from the middle, in heights of the picture. */
  hero: { across: number; down: number; away: number; turn: number; climb: number; bank: number }
}

const river = (z: number) => 130 + 0.13 * z + 210 * Math.sin(z / 760 - 0.5) * Math.min(1, 0.35 + z / 1800)

export const compositions = {
  wide: {
    width: 1920,
    height: 1080,
    lens: { eye: new Vector3(0, 150, 0), turn: 4, dip: 7, height: 48 },
    sun: [17, 4.5],
    hero: { across: -0.32, down: -0.02, away: 62, turn: 14, climb: 4, bank: -16 },
  },
  upright: {
    width: 1080,
    height: 1920,
    lens: { eye: new Vector3(0, 165, 0), turn: 9, dip: 4, height: 66 },
    sun: [14, 5],
    hero: { across: -0.02, down: -0.03, away: 88, turn: 10, climb: 4, bank: -16 },
  },
} satisfies Record<string, Composition>

/** Dawn over the river, seen by a pigeon that follows another. */
export async function menuBackground(name: keyof typeof compositions): Promise<Uint8Array> {
  const { width, height, lens, sun, hero }: Composition = compositions[name]
  const view = new View(2 * width, 2 * height, lens)
  const town = new Town(river)
  const birds = new Birds()

  const place = (across: number, down: number, away: number) => {
    const spot = lens.eye.clone().addScaledVector(view.ahead, away)
    const unit = (away * view.height) / view.focus
    return spot.addScaledVector(view.right, across * unit).addScaledVector(view.up, -down * unit)
  }
  birds.add({ ...hero, at: place(hero.across, hero.down, hero.away), size: 1, moment: 0.39 })
  for (let i = 0; i < 26; i++) {
    const along = i / 26
    const away = 260 + 900 * along + 120 * hash(i, 1)
    birds.add({
      at: place(0.02 + 0.55 * along + 0.1 * hash(i, 2), -0.1 - 0.22 * Math.sin(along * 2.6) + 0.08 * hash(i, 3), away),
      turn: 20 + 30 * hash(i, 4),
      climb: 6 * hash(i, 5),
      bank: -25 * hash(i, 6),
      size: 1,
      moment: Math.floor(8 * hash(i, 7)) / 8,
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
