import { Vector3 } from 'three'
import { mix, smoothstep, through } from './curve'
import type { Bones, Surface } from './Surface'

/** Cross-sections from the tail to the face: place along the bird, middle height, half width, rise above, depth below. */
const trunk = through([
  [0, -8.7, 2.92, 0.02, 0.02, 0.02],
  [0.5, -8.5, 2.92, 0.45, 0.1, 0.16],
  [1.5, -7.4, 2.9, 0.86, 0.26, 0.42],
  [3, -5.9, 2.8, 1.25, 0.62, 0.95],
  [4.5, -4.3, 2.6, 1.82, 1.18, 1.65],
  [6, -2.4, 2.4, 2.36, 1.72, 2.35],
  [7.5, -0.4, 2.35, 2.55, 1.98, 2.72],
  [8.7, 1.0, 2.45, 2.22, 1.9, 2.42],
  [9.7, 2.0, 2.72, 1.66, 1.52, 1.72],
  [10.5, 2.75, 2.98, 1.2, 1.22, 1.12],
  [11.2, 3.4, 3.12, 1.04, 1.14, 0.98],
  [12, 4.05, 3.14, 0.98, 1.05, 0.94],
  [12.7, 4.55, 3.08, 0.74, 0.78, 0.72],
  [13.2, 4.82, 3.02, 0.45, 0.46, 0.44],
  [13.5, 4.92, 3.0, 0.02, 0.02, 0.02],
])

const trunkRows = 62
const around = 32

/** Neck and head follow their own bones, the rump gives a little with the tail. */
export function bodyBones(z: number): Bones {
  const head = smoothstep(2.5, 3.7, z)
  const neck = smoothstep(0.9, 2.5, z) - head
  const tail = 0.8 * smoothstep(-5, -7.2, z)
  return { Bone001: 1 - neck - head - tail, Bone130: neck, Bone131: head, Bone014: tail }
}

export function addBody(surface: Surface): void {
  surface.rings(trunkRows, around, (row, step) => {
    const [z, middle, halfWidth, above, below] = trunk((13.5 * row) / (trunkRows - 1))
    const angle = (2 * Math.PI * step) / around
    const [side, up] = [-Math.sin(angle), Math.cos(angle)]
    // A flat back and a keeled breast: wide above, narrowing below.
    const keel = up < 0 ? mix(1, 0.86, up * up) : 1
    const y = middle + (up > 0 ? above * up ** 0.9 : below * up)
    return { at: new Vector3(halfWidth * side * keel, y, z), bones: bodyBones(z) }
  })
  addFace(surface)
  for (const side of [1, -1]) addLeg(surface, side)
}

const headBones: Bones = { Bone131: 1 }

function addFace(surface: Surface): void {
  const upperBill = through([
    [0, 4.55, 3.12, 0.34, 0.3],
    [0.35, 5.0, 3.06, 0.25, 0.2],
    [0.7, 5.42, 2.97, 0.18, 0.17],
    [0.92, 5.68, 2.84, 0.1, 0.13],
    [1, 5.74, 2.76, 0.01, 0.01],
  ])
  const lowerBill = through([
    [0, 4.55, 2.84, 0.3, 0.16],
    [0.6, 5.2, 2.81, 0.18, 0.09],
    [1, 5.56, 2.8, 0.01, 0.01],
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
    addBead(surface, new Vector3(side * 0.16, 3.3, 4.98), new Vector3(0.17, 0.13, 0.26), headBones) // cere
    addBead(surface, new Vector3(side * 0.8, 3.36, 4.1), new Vector3(0.17, 0.25, 0.25), headBones) // eye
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

const legBones: Bones = { Bone134: 1 }

/** In flight the feet lie back under the tail, toes closed. */
function addLeg(surface: Surface, side: number): void {
  const shank = [new Vector3(0.85, 0.75, -2), new Vector3(0.82, 0.5, -3), new Vector3(0.78, 0.72, -4.5)]
  addTube(surface, shank, [0.42, 0.2, 0.15], side)
  const ankle = shank[2]
  for (const [spread, length] of [
    [-0.16, 1.25],
    [0, 1.5],
    [0.17, 1.2],
  ]) {
    const middle = ankle.clone().add(new Vector3(spread, 0.1, -length * 0.55))
    const tip = ankle.clone().add(new Vector3(spread * 1.5, 0.34, -length))
    addTube(surface, [ankle, middle, tip], [0.12, 0.12, 0.03], side)
  }
}

/** A limb that runs backward through a few points. */
function addTube(surface: Surface, path: Vector3[], radii: number[], side: number): void {
  const line = through(path.map(({ x, y, z }, i) => [i, x, y, z, radii[i]]))
  const rows = 8
  surface.rings(rows, 7, (row, step) => {
    const [x, y, z, radius] = line(((path.length - 1) * row) / (rows - 1))
    const angle = (2 * Math.PI * step) / 7
    const end = row === 0 || row === rows - 1 ? 0.05 : 1
    const at = new Vector3(side * x + end * radius * Math.sin(angle), y + end * radius * Math.cos(angle), z)
    return { at, bones: legBones }
  })
}
