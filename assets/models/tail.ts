import { Vector3 } from 'three'
import { mix } from '@/core/maths'
import { blade } from './feather'
import type { Bones, Surface } from './Surface'
import { mirrored, tailFeathers, tailRoot } from './skeleton'

/**
 * Shares of the bones that move a tail feather. All bones of one side turn together when the tail fans, so a feather
 * follows both sides: those in the middle almost evenly, the outermost only its own. That spreads the twelve feathers
 * evenly.
 */
function fanBones(feather: number): Bones {
  const own = mix(0.5, 1, (feather + 0.5) / 5.5)
  const bone = tailFeathers[feather]
  return feather === 5 ? { [bone]: 1 } : { [bone]: own, [mirrored(bone)]: 1 - own }
}

/** Adds the left half of the tail: six feathers, and the coverts over and under their roots. */
export function addHalfTail(surface: Surface): void {
  for (let i = 5; i >= 0; i--) {
    layFeather(surface, {
      at: i,
      angle: 0.7 + i * 2.1,
      length: 6.95 - 0.035 * i * i,
      width: i === 0 ? 0.52 : 0.66,
      lift: -0.075 * i,
    })
  }
  for (let i = 4; i >= 0; i--) {
    layFeather(surface, { at: i, angle: 2 + i * 3.2, length: 3.1 - 0.12 * i, width: 0.62, lift: 0.2 - 0.06 * i })
    layFeather(surface, { at: i, angle: 2 + i * 3, length: 3.6 - 0.16 * i, width: 0.62, lift: -0.55 + 0.02 * i })
  }
}

/** Adds the left half of a tail with few vertices, for birds seen from far away. */
export function addLowPolyHalfTail(surface: Surface): void {
  for (const at of [5, 3, 1]) {
    const length = 6.95 - 0.035 * at * at
    layFeather(surface, { at, angle: 0.7 + at * 2.1, length, width: 1.25, lift: -0.03 * at, isLowPoly: true })
  }
}

interface TailFeather {
  at: number // number of the feather, from 0 beside the middle
  angle: number // degrees by which it points outward
  length: number
  width: number // half of the width
  lift: number
  isLowPoly?: boolean
}

function layFeather(surface: Surface, { at, angle, length, width, lift, isLowPoly }: TailFeather): void {
  const root = tailRoot.clone().add(new Vector3(0.1 + at * 0.17, lift, -0.15))
  const turn = (angle * Math.PI) / 180
  const bones = fanBones(at)
  blade(surface, { length, leading: width * 0.9, trailing: width, tip: 0.13, isLowPoly }, (along, across, height) => ({
    at: new Vector3(
      root.x + Math.sin(turn) * along + Math.cos(turn) * across,
      root.y + height + 0.05 * across - 0.004 * along * along,
      root.z - Math.cos(turn) * along + Math.sin(turn) * across,
    ),
    bones,
  }))
}
