/*
 * Builds the west towers and front first, then nave, transept and rounded east end, and last the
 * buttresses and the spire. West is towards positive z. The straight walls of the aisles end at z
 * = -34, where the curved walls take over, so that value ties the boxes, the apses and the ring of
 * buttresses together.
 */
import { disc, sides, spread, steeple } from '../parts'
import { type Outline, rectangle, type Shape } from '../Sculptor'

/** A cathedral with two blunt towers in the west, a rose window between them, and the spire far behind. */
export const notreDame: Shape = (s) => {
  const towerZ = 57
  for (const side of sides) {
    const x = side * 13.6
    s.box(x, towerZ, 13.4, 13.4, 0, 45)
    // The bells hang behind tall narrow openings.
    for (const turn of [0, 90])
      for (const lane of sides) s.at(x, towerZ, turn).arch(lane * 3.2, 0, 6.4, 12.6, 45, 64, 2.6, 61)
    s.box(x, towerZ, 13.6, 13.6, 64, 67)
    s.box(x, towerZ, 12.4, 12.4, 67, 69)
    for (const dx of [-6.6, 6.6]) s.box(x + dx, towerZ + 6.8, 2, 1.6, 0, 64)
  }
  s.box(0, towerZ, 14, 11, 0, 42)
  disc(s, 0, 27, towerZ + 5, 11)
  s.box(0, towerZ + 7, 41, 1, 17.5, 20.5) // the row of statues of kings
  for (const x of spread(-19, 19, 14)) s.beam([x, 39, towerZ + 7.2], [x, 45, towerZ + 7.2], 0.7, false)
  s.box(0, towerZ + 7.2, 41, 1.2, 44.6, 46)
  for (const x of [-13.4, 0, 13.4]) s.gabled(x, towerZ + 6.6, 7, 2, 0, 9, 13, 'z')

  s.gabled(0, 2, 14, 98, 0, 33, 44, 'z')
  s.gabled(0, -6, 47, 13, 0, 33, 43)
  s.box(0, 8, 38, 84, 0, 10)
  s.box(0, 8, 28, 84, 0, 18)
  apse(14, 33, 44)
  apse(28, 18, 21)
  apse(38, 10, 12)
  for (const side of sides) {
    // The gap between 17 and -18 leaves room for the transept, which is centred on z = -6 and gets
    // corner turrets of its own.
    for (const z of [44, 35, 26, 17, -18, -27, -36]) {
      s.beam([side * 7, 30, z], [side * 18.4, 17, z], 1.3, false)
      steeple(s, side * 19, z, 2.4, 0, 18, 24)
    }
    for (const dz of sides) steeple(s, side * 23, -6 + dz * 6.4, 2.4, 0, 36, 44)
  }
  for (const degrees of [-66, -40, -13, 13, 40, 66]) {
    const angle = (degrees * Math.PI) / 180
    // Zero degrees points east, towards negative z: 13 degrees puts a pinnacle at about x = 4.5, z
    // = -57.4.
    const [x, z] = [Math.sin(angle), -Math.cos(angle)]
    s.beam([7 * x, 29, -34 + 8 * z], [19 * x, 17, -34 + 23 * z], 1.3, false)
    steeple(s, 20 * x, -34 + 24 * z, 2.4, 0, 18, 24)
  }
  // Stands where nave and transept cross, and starts at 40 so that its foot is hidden below the
  // ridge at 44.
  s.turned(0, -6, 8, [5.6, 40], [5, 54], [6, 54.4], [3.4, 57], [0.3, 96])

  function apse(width: number, eaves: number, top: number): void {
    // For a width of 28 the wall runs from (14, -34) through (0, -51.4) to (-14, -34), which meets
    // the aisle box of the same width.
    const half: Outline = spread(-90, 90, 9).map((degrees) => {
      const angle = (degrees * Math.PI) / 180
      return [(-width / 2) * Math.sin(angle), -34 - 0.62 * width * Math.cos(angle)] as const
    })
    const centre = rectangle(0, -34, 0.4, 0.4)[0]
    s.loft(
      [
        { y: 0, outline: half },
        { y: eaves, outline: half },
        { y: top, outline: half.map(() => centre) },
      ],
      false,
    )
  }
}
