import {
  CircleGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  RingGeometry,
  type Scene,
} from 'three'

/** Material settings with which the mark shows through everything in front of it. */
const look: MeshBasicMaterialParameters = { transparent: true, depthTest: false, depthWrite: false, side: DoubleSide }
const PULSE_SPEED = 3 // radians per second
const LAST = 999

export interface MarkedRoof {
  x: number
  z: number
  roofY: number
  /** Radius of the mark, metres. */
  r: number
}

/** Marks the roof on which the bird can land with a pulsing disc. */
export class RoofHighlight {
  readonly group = new Group()
  readonly fill = flatMesh(new CircleGeometry(1, 72), 0.25)
  readonly ring = flatMesh(new RingGeometry(0.82, 1, 72), 0.4)

  constructor(scene: Scene) {
    this.group.add(this.fill, this.ring)
    this.group.visible = false
    scene.add(this.group)
  }

  /** Updates the mark. Call it every frame; null hides the mark. */
  update(roof: MarkedRoof | null): void {
    this.group.visible = roof !== null
    if (!roof) return
    const radius = Math.max(1, roof.r)
    this.group.position.set(roof.x, roof.roofY, roof.z)
    this.group.scale.set(radius, 1, radius)
    const pulse = 0.5 + 0.5 * Math.sin((PULSE_SPEED * performance.now()) / 1000)
    this.ring.scale.setScalar(0.94 + 0.06 * pulse)
    this.ring.material.opacity = 0.85 + 0.15 * pulse
    this.fill.material.opacity = 0.26 + 0.12 * pulse
  }

  dispose(): void {
    this.group.removeFromParent()
    for (const { geometry, material } of [this.fill, this.ring]) {
      geometry.dispose()
      material.dispose()
    }
  }
}

function flatMesh(geometry: CircleGeometry | RingGeometry, height: number) {
  const mesh = new Mesh(geometry.rotateX(-Math.PI / 2), new MeshBasicMaterial(look))
  mesh.position.y = height
  mesh.renderOrder = LAST
  return mesh
}
