/*
 * Builds the features of a head in two grades of detail. Bills are tubes that follow curves
 * through small tables, and the other parts are spheres stretched along the axes; both go to
 * `surface.rings` vertex by vertex. Everything hangs on the head bone alone, so the face moves as
 * one stiff piece.
 */
import { Vector3 } from 'three'
import { through } from './curve'
import type { Bones, Surface } from './Surface'

const headBones: Bones = { head: 1 }

/**
 * After the parameter come z, middle height, half width and half height, in the order in which
 * `addBill` unpacks them.
 */
const upperBill = through([
  [0, 4.4, 3.06, 0.42, 0.34],
  [0.3, 4.86, 3.04, 0.3, 0.25],
  [0.6, 5.24, 2.99, 0.2, 0.17],
  [0.88, 5.58, 2.87, 0.13, 0.13],
  [1, 5.68, 2.76, 0.01, 0.02],
])
const lowerBill = through([
  [0, 4.4, 2.86, 0.38, 0.26],
  [0.55, 5.1, 2.85, 0.19, 0.13],
  [1, 5.54, 2.8, 0.04, 0.04],
])

/** Adds bill, cere and eyes. The head itself is part of the body. */
export function addFace(surface: Surface): void {
  addBill(surface, upperBill)
  addBill(surface, lowerBill)
  for (const side of [1, -1]) {
    addBead(surface, new Vector3(side * 0.12, 3.14, 4.9), new Vector3(0.17, 0.13, 0.34), headBones) // cere
    addBead(surface, new Vector3(side * 0.86, 3.36, 4.08), new Vector3(0.12, 0.28, 0.3), headBones) // lids
    addBead(surface, new Vector3(side * 0.9, 3.36, 4.1), new Vector3(0.1, 0.19, 0.2), headBones) // eye
  }
}

/** Adds a bill and eyes with few vertices, for birds seen from far away. */
export function addLowPolyFace(surface: Surface): void {
  addBill(surface, upperBill, 4, 6)
  for (const side of [1, -1]) {
    addBead(surface, new Vector3(side * 0.84, 3.34, 4.08), new Vector3(0.24, 0.27, 0.28), headBones, 5, 7)
  }
}

function addBill(surface: Surface, bill: typeof upperBill, rows = 9, around = 10): void {
  surface.rings(rows, around, (row, step) => {
    // Spreads the rings evenly over the table: with 4 rows it is read at 0, 1/3, 2/3 and 1.
    const [z, middle, halfWidth, halfHeight] = bill(row / (rows - 1))
    const angle = (2 * Math.PI * step) / around
    return {
      at: new Vector3(-halfWidth * Math.sin(angle), middle + halfHeight * Math.cos(angle), z),
      bones: headBones,
    }
  })
}

function addBead(surface: Surface, centre: Vector3, radii: Vector3, bones: Bones, rows = 7, around = 10): void {
  surface.rings(rows, around, (row, step) => {
    const [latitude, angle] = [(Math.PI * row) / (rows - 1), (2 * Math.PI * step) / around]
    const ring = Math.sin(latitude)
    // The first and the last ring shrink to the poles, which closes the bead. Rows run towards +z
    // and steps go round as in `addBill`, so the faces of both wind alike.
    const at = new Vector3(-ring * Math.sin(angle), ring * Math.cos(angle), -Math.cos(latitude))
    return { at: at.multiply(radii).add(centre), bones }
  })
}
