import { type Camera, type Object3D, Raycaster, Vector2 } from 'three'

/** What the click needs of the seeds in the air. */
export interface PickupSource {
  getActivePickups(): readonly Object3D[]
  collectPickup(pickup: Object3D): void
}

const ray = new Raycaster()
const click = new Vector2()

/** Collects the nearest seeds whose hit box lies under the click. */
export function collectPickupAt(
  { clientX, clientY }: { clientX: number; clientY: number },
  camera: Camera,
  pickups: PickupSource,
): void {
  const owners = new Map<Object3D, Object3D>()
  for (const pickup of pickups.getActivePickups()) {
    if (pickup.userData.isCollected) continue
    pickup.traverse((part) => {
      if (part.userData.isHitBox) owners.set(part, pickup)
    })
  }
  click.set((2 * clientX) / window.innerWidth - 1, 1 - (2 * clientY) / window.innerHeight)
  ray.setFromCamera(click, camera)
  const [hit] = ray.intersectObjects([...owners.keys()], false)
  const pickup = hit && owners.get(hit.object)
  if (pickup) pickups.collectPickup(pickup)
}
