/*
 * Colours one point of a town triangle from its material, its house's random number and the light
 * that falls on it. The normal is settled first, since skylight, sunlight and the gleam on smooth
 * surfaces are computed from it. Windows come last, because they replace or darken the finished
 * colour of the wall. The result is written into the caller's `colour`.
 */
import { smoothstep } from '@/core/maths'
import { type Air, type Colour, lampLight, light, skylight, sunlight } from './air'
import { type Masonry, type Matter, matter } from './masonry'
import { clouds, hash } from './noise'
import type { Sight } from './sight'

const bricks = ['#6d5a5f', '#7a6a6c', '#8c8287', '#5c5464', '#96897f'].map(light)
const slates = ['#4a4f66', '#5b5a70', '#6f5a60', '#414a62'].map(light)
const leaves = light('#5f6f62')
const stone = light('#7f7885')

/** Paints a face of anything that stands in the town. */
export function paintHouse(
  colour: Colour,
  sight: Sight,
  { matters, lots }: Masonry,
  normals: Float32Array,
  face: number,
  air: Air,
): void {
  const { x, y, z, dx, dy, dz } = sight
  const of = matters[face]
  const lot = lots[face]
  let nx = normals[face * 3]
  let ny = normals[face * 3 + 1]
  let nz = normals[face * 3 + 2]
  if (of === matter.tree) {
    nx = nz = 0 // tree crowns have no facets: they are lit from above
    ny = 1.7 * smoothstep(1, 13, y) - 0.7
  } else if (nx * dx + ny * dy + nz * dz > 0) {
    // The normal points away from the viewer here. Turning it round lights both sides of a
    // triangle alike, so the order of its corners doesn't matter.
    nx = -nx
    ny = -ny
    nz = -nz
  }
  const open = of === matter.roof ? 1 : 0.35 + 0.65 * smoothstep(0, 26, y) // little of the sky lights a street
  const sky = 0.95 * open * (0.55 + 0.45 * ny)
  const sun = 1.1 * air.towardsSun(nx, ny, nz) * smoothstep(6, 30, y)
  const base = baseOf(of, lot)
  // Multiplying by 37 gives a brightness from 0.85 to 1.15 that doesn't simply follow the palette
  // colour: lot 0.5 takes brick 2 and a factor of 1.
  const own = (0.85 + 0.3 * ((lot * 37) % 1)) * grain(of, x, y, z)
  for (let i = 0; i < 3; i++) colour[i] = base[i] * own * (sky * skylight[i] + sun * sunlight[i])
  if (of === matter.roof || of === matter.tower) {
    // Slates and glass are smooth: at a flat angle they reflect the sun.
    const along = 2 * (nx * dx + ny * dy + nz * dz)
    const gleam = 0.3 * air.towardsSun(dx - along * nx, dy - along * ny, dz - along * nz) ** 14
    for (let i = 0; i < 3; i++) colour[i] += gleam * sunlight[i]
  }
  if ((of === matter.wall || of === matter.tower) && Math.abs(ny) < 0.3) paintWindow(colour, sight, of, lot, nx, nz)
}

function baseOf(of: Matter, lot: number): Colour {
  if (of === matter.tree) return leaves
  if (of === matter.roof) return slates[Math.floor(lot * slates.length)]
  return of === matter.wall ? bricks[Math.floor(lot * bricks.length)] : stone
}

function grain(of: Matter, x: number, y: number, z: number): number {
  if (of === matter.tree) return 0.45 + 1.1 * clouds(x / 1.5 + y, z / 1.5 - y, 3)
  return of === matter.roof ? 0.75 + 0.5 * hash(Math.round(x / 1.1 + z / 1.3), Math.round(y / 0.7)) : 1
}

function paintWindow(colour: Colour, { x, y, z, distance }: Sight, of: Matter, lot: number, nx: number, nz: number) {
  const merged = distance < 900 ? 1 : distance < 2000 ? 2 : 3 // far away, several windows share one light
  const across = (x * nz - z * nx) / (2.9 * merged)
  const up = y / (3.4 * merged)
  const column = Math.floor(across)
  const floor = Math.floor(up)
  // With `merged` at 1, y = 8.5 gives `up` 2.5, only 0.02 from the window's middle, so glass is
  // painted. At y = 10 it is 2.94, 0.42 away, and the wall stays.
  if (y < 2 || Math.abs(across - column - 0.5) > 0.24 || Math.abs(up - floor - 0.52) > 0.3) return
  // The lot number shifts the pattern, so that houses don't all light the same windows.
  const isLit = hash(column * 3 + Math.round(lot * 999), floor) > (of === matter.tower ? 0.86 : 0.8)
  const warmth = 0.35 + 1.1 * hash(floor, column)
  for (let i = 0; i < 3; i++) colour[i] = isLit ? lampLight[i] * warmth : colour[i] * 0.55 + 0.02 * skylight[i]
}
