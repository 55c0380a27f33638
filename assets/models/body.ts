import { Vector3 } from 'three'
import { mix, smoothstep, through } from './curve'
import { addLimb } from './limb'
import type { Bones, Surface } from './Surface'
import { mirroredName, tailFeathers } from './skeleton'

/** Cross-sections from the tail to the face: place along the bird, middle height, half width, rise above, depth below. */
const trunk = through([
  [0, -8.6, 2.86, 0.02, 0.02, 0.02],
  [0.6, -8.3, 2.86, 0.95, 0.13, 0.2],
  [1.5, -7.2, 2.84, 1.42, 0.33, 0.5],
  [3, -5.6, 2.76, 1.72, 0.72, 1.02],
  [4.5, -3.9, 2.6, 2.02, 1.2, 1.6],
  [6, -2.0, 2.46, 2.3, 1.64, 2.1],
  [7.5, -0.1, 2.42, 2.42, 1.86, 2.38],
  [8.7, 1.2, 2.52, 2.08, 1.78, 2.2],
  [9.7, 2.1, 2.74, 1.6, 1.5, 1.74],
  [10.5, 2.8, 2.96, 1.2, 1.24, 1.24],
  [11.2, 3.4, 3.1, 1.04, 1.14, 1.02],
  [12, 4.05, 3.14, 0.98, 1.05, 0.94],
  [12.7, 4.55, 3.08, 0.74, 0.78, 0.72],
  [13.2, 4.82, 3.02, 0.45, 0.46, 0.44],
  [13.5, 4.92, 3.0, 0.02, 0.02, 0.02],
])

const trunkRows = 62
const around = 32
const top = 0.9 // below 1: a flat back

/** The cross-section at a place along the bird. */
function sectionAt(z: number): number[] {
  let [from, to] = [0, 13.5]
  for (let i = 0; i < 20; i++) {
    const t = (from + to) / 2
    if (trunk(t)[0] < z) from = t
    else to = t
  }
  return trunk(from).slice(1)
}

/** Height of the back over a point of the plan; beside the body, that of its flank. */
export function backHeight(x: number, z: number): number {
  const [middle, halfWidth, above] = sectionAt(z)
  return middle + above * Math.max(0, 1 - (x / halfWidth) ** 2) ** (top / 2)
}

/** A point on the left flank, by degrees down from the spine, and its height over the skin. */
export function onFlank(z: number, degrees: number, height: number): Vector3 {
  const [middle, halfWidth, above, below] = sectionAt(Math.max(z, -5))
  const angle = (degrees * Math.PI) / 180
  const [side, up] = [Math.sin(angle), Math.cos(angle)]
  const rise = up > 0 ? above * up ** top : below * up
  return new Vector3(side * (halfWidth + height), middle + rise + up * height, z)
}

/** Neck and head follow their own bones; the rump droops with the tail, held between its middle feathers. */
export function bodyBones(z: number): Bones {
  const head = smoothstep(2.5, 3.7, z)
  const neck = smoothstep(0.9, 2.5, z) - head
  const tail = smoothstep(-4.8, -7, z)
  const middle = { [tailFeathers[0]]: tail / 2, [mirroredName(tailFeathers[0])]: tail / 2 }
  return { Bone001: 1 - neck - head - tail, Bone130: neck, Bone131: head, ...middle }
}

export function addBody(surface: Surface): void {
  surface.rings(trunkRows, around, (row, step) => {
    const [z, middle, halfWidth, above, below] = trunk((13.5 * row) / (trunkRows - 1))
    const angle = (2 * Math.PI * step) / around
    const [side, up] = [-Math.sin(angle), Math.cos(angle)]
    // A flat back and a keeled breast: wide above, narrowing below.
    const keel = up < 0 ? mix(1, 0.86, up * up) : 1
    const y = middle + (up > 0 ? above * up ** top : below * up)
    return { at: new Vector3(halfWidth * side * keel, y, z), bones: bodyBones(z) }
  })
  addFace(surface)
}

const headBones: Bones = { Bone131: 1 }

function addFace(surface: Surface): void {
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
  for (const bill of [upperBill, lowerBill]) {
    surface.rings(9, 10, (row, step) => {
      const [z, middle, halfWidth, halfHeight] = bill(row / 8)
      const angle = (2 * Math.PI * step) / 10
      return {
        at: new Vector3(-halfWidth * Math.sin(angle), middle + halfHeight * Math.cos(angle), z),
        bones: headBones,
      }
    })
  }
  for (const side of [1, -1]) {
    addBead(surface, new Vector3(side * 0.12, 3.14, 4.9), new Vector3(0.17, 0.13, 0.34), headBones) // cere
    addBead(surface, new Vector3(side * 0.86, 3.36, 4.08), new Vector3(0.12, 0.28, 0.3), headBones) // lids
    addBead(surface, new Vector3(side * 0.9, 3.36, 4.1), new Vector3(0.1, 0.19, 0.2), headBones) // eye
  }
}

function addBead(surface: Surface, centre: Vector3, radii: Vector3, bones: Bones): void {
  surface.rings(7, 10, (row, step) => {
    const [latitude, angle] = [(Math.PI * row) / 6, (2 * Math.PI * step) / 10]
    const ring = Math.sin(latitude)
    const at = new Vector3(-ring * Math.sin(angle), ring * Math.cos(angle), -Math.cos(latitude))
    return { at: at.multiply(radii).add(centre), bones }
  })
}

/** In flight the feet lie back under the tail, toes closed. */
export function addTuckedLegs(surface: Surface): void {
  for (const side of [1, -1]) {
    const ankle = [side * 0.74, 1.16, -4.3, 0.15]
    const shank = [
      [side * 0.9, 1.2, -1.7, 0.4],
      [side * 0.84, 0.86, -2.9, 0.32],
      ankle,
      [side * 0.74, 1.2, -4.45, 0.02],
    ]
    addLimb(surface, shank, legBones)
    for (const [spread, length] of [
      [-0.17, 1.2],
      [0, 1.5],
      [0.17, 1.15],
    ]) {
      const knuckle = [side * 0.74 + spread, 1.36, -4.3 - length * 0.5, 0.12]
      addLimb(surface, [ankle, knuckle, [side * 0.74 + 1.3 * spread, 1.66, -4.3 - length, 0.02]], legBones)
    }
  }
}

const legBones: Bones = { Bone134: 1 }
