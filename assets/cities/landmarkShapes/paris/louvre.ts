/*
 * Lays out a palace of hipped wings mirrored about x = 0, and a glass pyramid with bars on its
 * faces. The palace hangs on the centre of its court at z = -140, but several pavilions use plain
 * z values, so moving the court means changing those too.
 */
import { Facade, Roof } from '@/procgen/records'
import { rods, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A square court in the east, from which two long wings reach out towards the gardens. */
export const louvre: Shape = (s) => {
  const court = -140
  const wing = (x: number, z: number, width: number, depth: number) => s.hipped(x, z, width, depth, 0, 21, 30, 6)
  for (const side of sides) {
    wing(0, court + side * 70, 156, 17)
    wing(side * 70, court, 17, 156)
    wing(side * 92, 82, 19, 280)
    wing(side * 62, 26, 15, 108)
    wing(side * 78, 74, 40, 15)
    wing(side * 81, -54, 40, 15)
    // Pavilions with high square roofs.
    for (const z of [-54, 26, 76, 150, 214]) pavilion(side * 92, z, 25)
    // The court's -140 and the 140 cancel out, which leaves -210 and -70: the court's corners, 70
    // to either side of its centre.
    for (const z of [-210, -70]) pavilion(side * 70, court + 140 + z + 0, 22)
    pavilion(side * 70, court, 24)
    for (const z of spread(0, 200, 14)) s.gabled(side * 83, z, 3.4, 3, 20, 24.6, 26.5)
  }
  pavilion(0, -70, 27, 8)
  pavilion(0, -210, 24)

  // A larger `more` lifts eaves, ridge and cap together: 8 puts them at 34, 46 and 47.6.
  function pavilion(x: number, z: number, side: number, more = 0): void {
    s.hipped(x, z, side, side, 0, 26 + more, 38 + more, 5.5)
    s.box(x, z, side - 10, side - 10, 38 + more, 39.6 + more)
  }
}

export const louvrePyramid: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.pyramid(0, 0, 35, 35, 0, 21.6)
  for (const turn of [0, 90, 180, 270]) {
    const face = s.at(0, 0, turn)
    for (const t of [0.25, 0.5, 0.75]) {
      // The glass reaches 17.5 from the middle; 17.6 keeps the bars just outside it, where they
      // can be seen.
      const [reach, y] = [17.6 * (1 - t), 21.6 * t]
      face.beam([-reach, y, reach], [reach, y, reach], 0.35, false)
    }
    // A bar ends on the pyramid's edge, where z equals its distance from the middle: x = 10 stops
    // at 21.6 * (1 - 10 / 17.6) = 9.3.
    for (const x of [-10, -5, 0, 5, 10])
      rods(
        face,
        [
          [x, 0, 17.6],
          [x, 21.6 * (1 - Math.abs(x) / 17.6), Math.abs(x)],
        ],
        0.35,
      )
    rods(
      face,
      [
        [17.6, 0, 17.6],
        [0, 21.7, 0],
      ],
      0.5,
    )
  }
}
