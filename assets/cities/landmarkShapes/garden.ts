import { insetPolygon } from '@/procgen/geometry2d'
import { Facade, Roof } from '@/procgen/records'
import type { Basin } from './basins'
import { type Outline, rectangle, type Sculptor, type Shape } from './Sculptor'

/** Height of the kerbs around lawns and basins, metres. */
const KERB = 0.6

/** Width of the path around a landmark's lawn, metres. The corners of streets that end there at an angle reach into it. */
export const LAWN_EDGE = 5

/** A lawn inside a low kerb. The ground brings its grass, trees and walks. */
export const garden: Shape = (s, { width, depth, height }) =>
  kerb(s, rectangle(0, 0, width - 2 * LAWN_EDGE, depth - 2 * LAWN_EDGE), 0, 0.8, height)

/** The lawn around a landmark that is higher than its kerb. */
export const lawn: Shape = (s, size) => garden(s, { ...size, height: KERB })

/** Two halls of glass that cross each other. */
export const greenhouse: Shape = (s, { width, depth, height }) => {
  s.paint(Facade.glass, Roof.glass)
  s.vault(0, 0, width, 0.7 * depth, 0, 0.4 * height, 0.8 * height)
  s.vault(0, 0, 0.38 * width, depth, 0, 0.6 * height, height, 'z')
}

/** The kerbs of basins, and their fountains. The ground brings the water. */
export const pools =
  (basins: readonly Basin[]): Shape =>
  (s) => {
    for (const { outline, stream = 0, fountain } of basins) {
      kerb(s, outline, stream / 2 - 0.3, stream / 2 + 0.9)
      if (stream) kerb(s, outline, -stream / 2 - 0.9, 0.3 - stream / 2)
      if (fountain) jet(s, fountain)
    }
  }

/** Adds two bowls on a column. */
function jet(s: Sculptor, { at: [x, z], height }: Required<Basin>['fountain']): void {
  s.paint(Facade.stone, Roof.concrete).solid()
  s.turned(x, z, 8, [1.6, -1], [1, 0.45 * height], [4, 0.5 * height], [4, 0.55 * height], [0.8, 0.55 * height])
  s.turned(x, z, 8, [0.7, 0.5 * height], [0.5, 0.9 * height], [2.2, height])
}

/** Adds a low wall along an outline. It stands between `inner` and `outer` metres outside of it. */
function kerb(s: Sculptor, outline: Outline, inner: number, outer: number, height = KERB): void {
  const ring = (reach: number, y: number) => ({ y, outline: grown(outline, reach) })
  s.paint(Facade.stone, Roof.concrete).solid()
  s.loft([ring(outer, -1), ring(outer, height), ring(inner, height), ring(inner, -1)], false)
}

function grown(outline: Outline, metres: number): Outline {
  const corners = outline.map(([x, z]) => ({ x, z }))
  return (insetPolygon(corners, -metres) ?? corners).map(({ x, z }) => [x, z])
}
