import { Facade, Roof } from '@/procgen/records'
import { basins } from '../basins'
import { garden, pools } from '../garden'
import { sides, spread } from '../parts'
import { rectangle, type Shape } from '../Sculptor'

/** A garden on an old railway viaduct. */
export const highLine: Shape = (s, { width, depth, height }) => {
  const deck = height - 1
  s.paint(Facade.metal, Roof.concrete).solid()
  for (const z of spread(10 - depth / 2, depth / 2 - 10, 13)) {
    if (Math.abs(z - 25) < 12) continue // 23rd Street passes below
    for (const side of sides) s.box(side * 0.32 * width, z, 0.9, 0.9, 0, deck - 1.5)
    s.box(0, z, width, 1, deck - 1.5, deck - 0.8)
  }
  s.box(0, 0, width, depth, deck - 0.8, deck)
  for (const side of sides) s.box(side * (width / 2 - 0.2), 0, 0.4, depth, deck, height)
  s.paint(Facade.concrete, Roof.grass)
  for (const side of sides) s.box(side * 0.3 * width, 0, 0.28 * width, depth - 6, deck, deck + 0.5)
}

/** A park of square concrete tulips that stand in the river, with two footbridges to the shore. */
export const littleIsland: Shape = (s, { width, height }) => {
  const tulip = width / 6
  s.paint(Facade.concrete, Roof.concrete).solid()
  for (const [x, shore] of [
    [0.39 * width, 83],
    [0.13 * width, 90],
  ]) {
    s.box(x, (0.45 * width + shore) / 2, 5, shore - 0.45 * width, 3.8, 4.8)
  }
  s.paint(Facade.concrete, Roof.grass)
  const places = spread(tulip / 2 - width / 2, width / 2 - tulip / 2, 6)
  for (const x of places) {
    for (const z of places) {
      // The island rises to one corner, and a little to the one across.
      const slope = (x - z) / (width - tulip)
      const top = 5 + (height - 5) * (slope > 0 ? slope ** 1.5 : 0.5 * slope ** 2)
      const ring = (side: number, y: number) => ({ y, outline: rectangle(x, z, side, side) })
      s.loft([ring(3, -1), ring(3, 0.4 * top), ring(0.7 * tulip, 0.75 * top), ring(tulip, top - 1), ring(tulip, top)])
    }
  }
}

/** The pools of the memorial of September 11. */
export const memorialPools: Shape = (s, size) => {
  garden(s, size)
  pools(basins['way/99200000050'])(s, size)
}
