import type { Vector3 } from 'three'
import { addLimb } from './limb'
import type { Bones, Surface } from './Surface'

const legBones: Bones = { legs: 1 }

/** Adds the legs of a flying bird: laid back under the tail, with closed toes. */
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

/**
 * Adds the legs of a standing bird, with toes spread on the ground. The vector is the left hip. They belong to no bone.
 */
export function addStandingLegs(surface: Surface, { x, y, z }: Vector3): void {
  const ground = y - 4.6
  const toes = [
    { turn: -32, length: 1.7 },
    { turn: 0, length: 2 },
    { turn: 32, length: 1.7 },
    { turn: 180, length: 1 },
  ]
  for (const side of [x, -x]) {
    const shank = [
      [side, y, z, 0.95],
      [side, y - 1.3, z + 0.25, 0.55],
      [side, y - 2.2, z - 0.1, 0.26],
      [side, ground + 0.28, z + 0.1, 0.24],
    ]
    addLimb(surface, shank, {}, 4, 5)
    for (const { turn, length } of toes) {
      const angle = (turn * Math.PI) / 180
      const tip = [side + Math.sin(angle) * length, ground + 0.08, z + 0.1 + Math.cos(angle) * length, 0.1]
      addLimb(surface, [[side, ground + 0.28, z + 0.1, 0.27], tip], {}, 2, 3)
    }
  }
}
