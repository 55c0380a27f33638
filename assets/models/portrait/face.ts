/*
 * Models the bill as two stacks of rings, and the left eye and cere as ellipsoids, on the bird at
 * rest. All vertices carry section FRONT, where the neck, throat and head joints in Stance have
 * their full share, so take moves these parts without bending them.
 */
import { Vector3 } from 'three'
import { through } from '../curve'
import type { Surface } from '../Surface'
import { onPatch, type Patch } from './atlas'
import { EYE, FRONT, over, skin } from './form'

/** Cross-sections of the upper bill: position ahead and up, half width, half height. */
const upperBill = through([
  [0, 9.8, 20.6, 0.46, 0.4],
  [0.3, 10.6, 20.5, 0.41, 0.35],
  [0.65, 11.5, 20.32, 0.31, 0.27],
  [0.9, 12.2, 19.98, 0.19, 0.22],
  [1, 12.45, 19.68, 0.02, 0.04],
])
const lowerBill = through([
  [0, 9.8, 20.16, 0.44, 0.32],
  [0.5, 10.9, 20.08, 0.36, 0.27],
  [0.9, 11.95, 19.85, 0.19, 0.17],
  [1, 12.25, 19.73, 0.02, 0.02],
])

export function addBill(surface: Surface): void {
  for (const bill of [upperBill, lowerBill]) {
    surface.rings(16, 16, (row, step) => {
      const [z, y, halfWidth, halfHeight] = bill(row / 15)
      const angle = (2 * Math.PI * step) / 16
      const at = new Vector3(-halfWidth * Math.sin(angle), y + halfHeight * Math.cos(angle), z)
      // Down the texture goes from 0 on top to 1 below and back, so both sides match: steps 4 and
      // 12 both get 0.5.
      return { at, section: FRONT, bones: {}, uv: onPatch('bill', row / 15, 1 - Math.abs(1 - step / 8)) }
    })
  }
}

/** Adds the left eye and the left half of the cere. */
export function addHalfFace(surface: Surface): void {
  const out = over(EYE.section, EYE.angle, 1).sub(skin(EYE.section, EYE.angle)).normalize()
  // The centre lies 0.3 beneath the skin and the bead is 0.44 thick, so the eye stands out by
  // 0.14.
  const eye = over(EYE.section, EYE.angle, -0.3)
  addBead(surface, 'eye', eye, out, [0.5, 0.5, 0.44])
  addBead(surface, 'cere', new Vector3(0.18, 20.82, 10.6), new Vector3(0.5, 0.8, 0.3), [0.28, 0.6, 0.2])
}

/** Adds an ellipsoid that faces `out`. Its part of the texture is laid on from there. */
function addBead(
  surface: Surface,
  patch: Patch,
  centre: Vector3,
  out: Vector3,
  [wide, long, thick]: readonly number[],
): void {
  // Removes the part along out from the forward axis, which leaves a direction across the bead.
  // Dividing by lengthSq allows for an out that isn't of length 1, like the cere's. An out
  // straight ahead would leave nothing.
  const ahead = new Vector3(0, 0, 1).addScaledVector(out, -out.z / out.lengthSq()).normalize()
  const up = ahead.clone().cross(out).normalize()
  surface.rings(12, 20, (row, step) => {
    const [latitude, angle] = [Math.PI * (1 - row / 11), (2 * Math.PI * step) / 20]
    const ring = Math.sin(latitude)
    const [x, y] = [ring * Math.cos(angle), -ring * Math.sin(angle)]
    const at = centre
      .clone()
      .addScaledVector(ahead, long * x)
      .addScaledVector(up, wide * y)
      .addScaledVector(out.clone().normalize(), thick * Math.cos(latitude))
    return { at, section: FRONT, bones: {}, uv: onPatch(patch, 0.5 + x / 2, 0.5 - y / 2) }
  })
}
