import { Vector3 } from 'three'
import type { Random } from '@/core/prng'

/** Where a limb bends, forks or ends. */
export interface Joint {
  readonly at: Vector3
  /** The joint from which the limb grew; null at the foot of the trunk. */
  readonly parent: Joint | null
  radius: number
}

export interface Clump {
  readonly middle: Vector3
  readonly radius: number
}

/** How far a limb grows in one step. */
const STEP = 0.25
/** Distance to a limb within which a place in the crown has its leaves, and attracts no more limbs. */
const REACHED = 0.42
const PLACES_IN_CLUMP = 80
const TWIG_RADIUS = 0.022
/** Exponent by which the radii of two limbs add up where they join. With 2 their cross-sections would add up. */
const FORK = 2.05

/**
 * Grows limbs towards the leaves: each place in the crown that has no leaves yet attracts the nearest limb, which grows
 * a step towards all places that attract it. In the result parents come before their children.
 */
export function growWood(trunk: Vector3, clumps: readonly Clump[], random: Random): Joint[] {
  const joints: Joint[] = []
  const add = (at: Vector3, parent: Joint | null) => joints.push({ at, parent, radius: 0 })
  add(new Vector3(), null)
  const rise = Math.ceil(trunk.length() / STEP)
  for (let i = 1; i <= rise; i++) add(trunk.clone().multiplyScalar(i / rise), joints[i - 1])

  let places = clumps.flatMap((clump) => Array.from({ length: PLACES_IN_CLUMP }, () => placeIn(clump, random)))
  for (let year = 0; places.length && year < 60; year++) {
    const calls = new Map<Joint, Vector3>()
    for (const place of places) {
      const nearest = joints.reduce((best, joint) =>
        joint.at.distanceToSquared(place) < best.at.distanceToSquared(place) ? joint : best,
      )
      const call = calls.get(nearest) ?? new Vector3()
      calls.set(nearest, call.add(place.clone().sub(nearest.at).normalize()))
    }
    for (const [joint, call] of calls) {
      const wobble = new Vector3(random() - 0.5, random() - 0.5, random() - 0.5).multiplyScalar(0.6)
      add(call.normalize().add(wobble).setLength(STEP).add(joint.at), joint)
    }
    places = places.filter((place) => joints.every(({ at }) => at.distanceTo(place) > REACHED))
  }
  thicken(joints)
  return joints
}

function placeIn({ middle, radius }: Clump, random: Random): Vector3 {
  const way = new Vector3(random() - 0.5, 0.7 * (random() - 0.5), random() - 0.5)
  return way.multiplyScalar(2 * radius).add(middle)
}

function thicken(joints: readonly Joint[]): void {
  for (const joint of joints.toReversed()) {
    joint.radius = Math.max(TWIG_RADIUS, joint.radius ** (1 / FORK))
    if (joint.parent) joint.parent.radius += joint.radius ** FORK
  }
}
