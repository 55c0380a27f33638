/*
 * Keeps one block of random points centred on the camera, so the same motes serve wherever the
 * player flies. `update` moves and turns the block as a whole; the places within it never change
 * after construction.
 */
import {
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  MathUtils,
  Points,
  PointsMaterial,
  type Scene,
  type Vector3,
} from 'three'

/** Number of motes. */
const MOTES = 500
/** Edge length of the cube that the motes fill, in world units. */
const SIZE = 300

/** Draws motes of dust around the camera. */
export class DustCloud {
  readonly points: Points<BufferGeometry, PointsMaterial>

  constructor(scene: Scene) {
    // Three coordinates per mote, so 1500 numbers, each between -150 and 150 around the origin.
    const places = Float32Array.from({ length: 3 * MOTES }, () => MathUtils.randFloatSpread(SIZE))
    this.points = new Points(
      new BufferGeometry().setAttribute('position', new BufferAttribute(places, 3)),
      new PointsMaterial({
        map: new CanvasTexture(drawMote()),
        size: 0.35,
        transparent: true,
        opacity: 0.35,
        depthWrite: false,
      }),
    )
    // The camera is inside the cloud, so a visibility test would cost time and hide nothing.
    this.points.frustumCulled = false
    scene.add(this.points)
  }

  update(camera: Vector3, dt: number): void {
    this.points.position.copy(camera)
    this.points.rotation.y += 0.02 * dt
    this.points.rotation.x += 0.01 * dt
  }

  dispose(): void {
    const { geometry, material } = this.points
    // Leaving the scene frees no GPU memory; geometry, texture and material each need their own
    // `dispose`.
    this.points.removeFromParent()
    geometry.dispose()
    material.map?.dispose()
    material.dispose()
  }
}

function drawMote(): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 32
  const pen = canvas.getContext('2d')
  // The canvas is still transparent here, so without a 2D context the motes are invisible but
  // nothing fails.
  if (!pen) return canvas
  const glow = pen.createRadialGradient(16, 16, 0, 16, 16, 16)
  glow.addColorStop(0, 'rgba(255,255,255,1)')
  glow.addColorStop(0.5, 'rgba(255,255,255,0.3)')
  glow.addColorStop(1, 'rgba(255,255,255,0)')
  pen.fillStyle = glow
  pen.fillRect(0, 0, 32, 32)
  return canvas
}
