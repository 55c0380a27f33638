import { type Camera, type Object3D, Raycaster, Sphere, Vector2, Vector3 } from 'three'

/** Seeds in the air. `hitRadius`: distance from their centre at which a click still hits, before they are scaled. */
interface Pickup extends Object3D {
  readonly hitRadius: number
}

/** Where clicks find the seeds in the air, and how they collect them. */
export interface PickupSource {
  getActivePickups(): readonly Pickup[]
  collectPickup(pickup: Pickup): void
}

const ray = new Raycaster()
const click = new Vector2()
const target = new Sphere()
const hit = new Vector3()

/** Collects the nearest seeds under the click. */
export function collectPickupAt(
  { clientX, clientY }: { clientX: number; clientY: number },
  camera: Camera,
  pickups: PickupSource,
): void {
  click.set((2 * clientX) / window.innerWidth - 1, 1 - (2 * clientY) / window.innerHeight)
  ray.setFromCamera(click, camera)
  let nearest: Pickup | undefined
  let distance = Number.POSITIVE_INFINITY
  for (const pickup of pickups.getActivePickups()) {
    target.set(pickup.position, pickup.hitRadius * pickup.scale.x)
    if (!ray.ray.intersectSphere(target, hit)) continue
    const away = hit.distanceTo(ray.ray.origin)
    if (away >= distance) continue
    nearest = pickup
    distance = away
  }
  if (nearest) pickups.collectPickup(nearest)
}
