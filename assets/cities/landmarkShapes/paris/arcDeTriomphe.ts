import { Facade, Roof } from '@/procgen/records'
import { sides, spread } from '../parts'
import { rectangle, type Sculptor, type Shape, type Vector } from '../Sculptor'

const [WIDTH, DEPTH] = [44, 21]
const PASSAGE = 14.6

export const arcDeTriomphe: Shape = (s) => {
  const pier = (WIDTH - PASSAGE) / 2
  light(s).arch(0, 0, WIDTH, DEPTH, 0, 36, PASSAGE, 29.2)
  for (const side of sides) s.at((side * (PASSAGE + pier)) / 2, 0, 90).arch(0, 0, DEPTH, pier, 0, 36, 8.4, 18.7)
  ledge(s, 0.8, 30, 31)
  ledge(s, 2, 36, 38)
  s.box(0, 0, WIDTH, DEPTH, 38, 46.5)
  ledge(s, 1.6, 46.5, 48)
  s.box(0, 0, WIDTH - 2, DEPTH - 2, 48, 50)
  for (const turn of [0, 180]) {
    const front = s.at(0, 0, turn)
    for (const side of sides) {
      const pierFront = front.at((side * (PASSAGE + pier)) / 2, DEPTH / 2)
      group(pierFront)
      relief(pierFront)
    }
    shields(front, WIDTH, DEPTH / 2, 10)
    shields(s.at(0, 0, turn + 90), DEPTH, WIDTH / 2, 4)
  }
}

/** The landmark's shade of gold: 0 is the darkest, 1 the brightest. */
const SHADE = 0.8
const light = (s: Sculptor): Sculptor => s.paint(Facade.stone, Roof.concrete, SHADE).solid()
/** Paints stone in shadow, behind figures and below ledges: the game draws the metal of sculptures darker. */
const dark = (s: Sculptor): Sculptor => s.paint(Facade.metal, Roof.concrete, SHADE).solid()

/** Adds a ledge around the arch that stands out by `out` metres in all. */
function ledge(s: Sculptor, out: number, bottom: number, top: number): void {
  const outline = rectangle(0, 0, WIDTH + out, DEPTH + out)
  dark(s).face(...outline.map(([x, z]): Vector => [x, bottom, z]))
  light(s).prism(outline, bottom, top)
}

/** Adds a group of figures on a pedestal: a winged one above four others. */
function group(s: Sculptor): void {
  dark(s).box(0, 0, 10.6, 0.4, 6, 20)
  light(s).hipped(0, 0.6, 10.4, 4.6, 0, 4.8, 6, 0.8)
  for (const [x, z, foot, height] of [
    [-3.4, 1.4, 6, 6.4],
    [-1.2, 2, 6, 7.6],
    [1.3, 2, 6, 7],
    [3.5, 1.4, 6, 6],
    [0, 0.9, 11, 8],
  ]) {
    figure(s, x, z, foot, height)
  }
  for (const side of sides) {
    s.face([side * 0.4, 15, 0.8], [side * 4.6, 18.6, 0.5], [side * 3.6, 14.4, 0.5])
    s.face([side * 3.6, 14.4, 0.5], [side * 4.6, 18.6, 0.5], [side * 0.4, 15, 0.8])
    s.beam([side * 0.5, 16.6, 1], [side * 2, 19.4, 1.6], 0.6)
  }
}

function figure(s: Sculptor, x: number, z: number, foot: number, height: number): void {
  const at = (share: number) => foot + share * height
  s.turned(x, z, 6, [2.2, foot], [1.5, at(0.5)], [2.1, at(0.78)], [0.6, at(0.84)])
  s.turned(x, z, 6, [0.5, at(0.84)], [1, at(0.92)], [0.3, at(1)])
}

/** Adds a row of small figures in a frame. */
function relief(s: Sculptor): void {
  dark(s).box(0, 0, 10.4, 0.4, 21.6, 28)
  light(s)
  for (const y of [21.4, 28]) s.box(0, 0, 11, 1, y - 0.3, y + 0.3)
  for (const x of spread(-4, 4, 4)) figure(s, x, 0.3, 21.7, 5 + (x > 0 ? 0.6 : 0))
}

/** Adds a row of round shields along one side of the attic. */
function shields(s: Sculptor, width: number, wall: number, count: number): void {
  const reach = width / 2 - 2.5
  for (const x of spread(-reach, reach, count)) {
    dark(s).box(x, wall, 3, 0.3, 39.4, 45.4)
    light(s).limb(8, [[x, 42.4, wall], 2.4], [[x, 42.4, wall + 0.6], 1.8])
  }
}
