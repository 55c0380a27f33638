import { Vector3 } from 'three'
import { mix } from '@/core/maths'
import { through } from './curve'
import { toGlb } from './glb'
import { Surface } from './Surface'

/**
 * The model of the crowd's pigeons, which are drawn by the thousand: little more than a silhouette. It has no bones.
 * The shader moves everything beyond 0.022 to the sides as wing, so body and tail stay narrower than that, and the
 * wings leave the body at the height of their hinge, y 0.
 */
export function crowdBird(): Promise<Uint8Array> {
  const left = new Surface()
  addWing(left)
  const bird = new Surface()
  addBody(bird)
  addTail(bird)
  bird.add(left)
  bird.mirror(left, (bone) => bone)
  return toGlb('CrowdPigeon', bird)
}

const still = {}

/** Cross-sections from the tail to the bill: place along the bird, middle height, half width, half height. */
const trunk = through([
  [0, -0.085, -0.004, 0.004, 0.003],
  [1, -0.06, -0.006, 0.014, 0.01],
  [2, -0.02, -0.01, 0.0215, 0.021],
  [3, 0.015, -0.011, 0.0218, 0.024],
  [4, 0.045, -0.006, 0.0165, 0.018],
  [5, 0.064, 0, 0.0115, 0.0125],
  [6, 0.08, 0.002, 0.0115, 0.012],
  [7, 0.093, 0.001, 0.007, 0.007],
  [8, 0.111, -0.003, 0.001, 0.001],
])

function addBody(surface: Surface): void {
  surface.rings(9, 8, (row, step) => {
    const [z, middle, halfWidth, halfHeight] = trunk(row)
    const angle = (2 * Math.PI * step) / 8
    const at = new Vector3(-halfWidth * Math.sin(angle), middle + halfHeight * Math.cos(angle), z)
    return { at, bones: still }
  })
}

function addTail(surface: Surface): void {
  const edge = [-1, -0.6, 0, 0.6, 1]
  surface.sheet(3, edge.length, (row, step) => {
    const [width, z] = [
      [0.008, -0.062],
      [0.0165, -0.125],
      [0.0215, -0.158],
    ][row]
    const side = edge[step]
    return { at: new Vector3(side * width, -0.004, z + (row === 2 ? 0.007 * side * side : 0)), bones: still }
  })
}

/** Outline of the wing seen from above: distance from the body's middle, leading edge, trailing edge. */
const plan = through([
  [0.01, 0.034, -0.056],
  [0.05, 0.042, -0.054],
  [0.1, 0.052, -0.05],
  [0.125, 0.052, -0.048],
  [0.165, 0.044, -0.043],
  [0.2, 0.033, -0.03],
])

/**
 * Height of the wing, which arches down towards its tip. This balances its beat, which reaches higher than it reaches
 * low.
 */
const arch = (x: number) => -0.75 * Math.max(0, x - 0.02) ** 2

function addWing(surface: Surface): void {
  const span = [0.01, 0.03, 0.052, 0.074, 0.096, 0.118, 0.14, 0.162, 0.182, 0.2]
  const chord = [1, 0.35, 0]
  const at = (x: number, share: number) => {
    const [leading, trailing] = plan(x)
    return new Vector3(x, arch(x) + 0.006 * Math.sin(Math.PI * Math.sqrt(share)), mix(leading, trailing, share))
  }
  surface.sheet(span.length, chord.length, (row, step) => ({ at: at(span[row], chord[step]), bones: still }))
  // The separate feathers at the tip, from the leading edge backward.
  const fingers = [
    { reach: 0.08, angle: 13 },
    { reach: 0.079, angle: 23 },
    { reach: 0.07, angle: 34 },
    { reach: 0.053, angle: 43 },
    { reach: 0.032, angle: 44 },
  ]
  for (const [i, { reach, angle }] of fingers.entries()) {
    const turn = (angle * Math.PI) / 180
    const quill = new Vector3(Math.cos(turn), 0, -Math.sin(turn))
    const [ahead, behind] = [at(0.2, i / 5), at(0.2, (i + 1) / 5)]
    const root = ahead.clone().lerp(behind, 0.5)
    surface.sheet(4, 2, (row, step) => {
      if (row === 0) return { at: step === 0 ? behind : ahead, bones: still }
      const [along, halfWidth] = [
        [0.4, 0.0082],
        [0.8, 0.0062],
        [1, 0.001],
      ][row - 1]
      const across = step === 0 ? -halfWidth : halfWidth
      const place = root.clone().addScaledVector(quill, along * reach)
      place.add(new Vector3(-quill.z * across, 0, quill.x * across))
      return { at: place.setY(arch(place.x)), bones: still }
    })
  }
}
