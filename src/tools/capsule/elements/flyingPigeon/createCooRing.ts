/*
 * Draws the coo as glowing rings: one canvas picture, painted once, on three planes of different
 * size, turn and depth. The planes share the picture and the shape, but each has its own material.
 * `refresh` places the group beside the bird and derives colour, glow and opacity from the
 * parameters and each plane's factors.
 */
import { CanvasTexture, DoubleSide, Group, Mesh, MeshStandardMaterial, PlaneGeometry } from 'three'
import { Belongings } from '@/core/Belongings'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../../params/capsuleParams'
import { LETTER_LAYER } from '../../picture/layers'

const SIZE = 512
/**
 * Pairs of distance from the middle and alpha. Beyond 0.75 the glow stays transparent, so the
 * square edge of the canvas doesn't show.
 */
const GLOW = [
  [0, 1],
  [0.25, 0.5],
  [0.5, 0.15],
  [0.75, 0],
] as const
/**
 * Radii are fractions of half the canvas: 0.9 * 256 = 230.4 pixels, which leaves room for the
 * outermost line. Widths are in pixels.
 */
const CIRCLES = [
  { radius: 0.15, alpha: 1, width: 5 },
  { radius: 0.32, alpha: 0.85, width: 4 },
  { radius: 0.52, alpha: 0.65, width: 3.5 },
  { radius: 0.72, alpha: 0.4, width: 2.5 },
  { radius: 0.9, alpha: 0.2, width: 1.5 },
]
/** Planes with the same picture of rings, one behind the other. */
const PLANES = [
  { scale: 1.8, z: 0.4, turn: 0, opacity: 0.6, emissive: 0.96 },
  { scale: 1.2, z: 0.24, turn: 0.35, opacity: 0.75, emissive: 0.88 },
  { scale: 0.5, z: 0, turn: 0.7, opacity: 0.9, emissive: 0.8 },
]

/**
 * Creates the coo of the flying bird. It doesn't turn with the bird. It isn't on the foreground layer, where its
 * transparent corners would cover the picture's frame.
 */
export function createCooRing(params: CapsuleParams): Scenery {
  const disposables = new Belongings()
  const object = new Group()
  const map = disposables.keep(new CanvasTexture(paintRings()))
  const shape = disposables.keep(new PlaneGeometry())
  const planes = PLANES.map((plane) => {
    // Opacity and glow differ from plane to plane, so a material can't be shared. Without
    // `depthWrite: false`, the transparent parts of one plane could hide another behind it.
    const material = disposables.keep(
      new MeshStandardMaterial({ map, transparent: true, depthWrite: false, side: DoubleSide, emissiveIntensity: 3 }),
    )
    const mesh = new Mesh(shape, material)
    mesh.scale.setScalar(plane.scale)
    mesh.rotation.z = plane.turn
    // `set` also takes the mesh off the default layer, unlike `enable`.
    mesh.layers.set(LETTER_LAYER)
    object.add(mesh)
    return { ...plane, mesh, material }
  })

  return {
    object,
    refresh() {
      object.visible = params.showFlyingPigeon && params.showFlyingPigeonCoo
      object.position.set(
        params.flyingPigeonX + params.flyingPigeonCooOffsetX,
        params.flyingPigeonY + params.flyingPigeonCooOffsetY,
        params.flyingPigeonZ + params.flyingPigeonCooOffsetZ,
      )
      object.rotation.set(params.flyingPigeonCooRotX, params.flyingPigeonCooRotY, params.flyingPigeonCooRotZ)
      object.scale.setScalar(params.flyingPigeonCooSize)
      for (const { mesh, material, z, opacity, emissive } of planes) {
        // Spread stretches the gaps only: at 2 the planes stand at 0.8, 0.48 and 0, so the
        // smallest one stays put.
        mesh.position.z = z * params.flyingPigeonCooSpread
        material.color.set(params.flyingPigeonCooColor)
        // Copies the colour set just above, so the order of these two lines matters.
        material.emissive.copy(material.color).multiplyScalar(emissive)
        material.opacity = opacity * params.flyingPigeonCooOpacity
      }
    },
    dispose: () => disposables.dispose(),
  }
}

/** Paints the rings in white, since the material adds the colour. */
function paintRings(): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = SIZE
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  const middle = SIZE / 2
  const glow = context.createRadialGradient(middle, middle, 0, middle, middle, middle)
  for (const [at, alpha] of GLOW) glow.addColorStop(at, `rgba(255, 255, 255, ${alpha})`)
  context.fillStyle = glow
  // The glow goes down first, so that the circles are drawn over it.
  context.fillRect(0, 0, SIZE, SIZE)
  for (const { radius, alpha, width } of CIRCLES) {
    context.strokeStyle = `rgba(255, 255, 255, ${alpha})`
    context.lineWidth = width
    context.beginPath()
    context.arc(middle, middle, radius * middle, 0, 2 * Math.PI)
    context.stroke()
  }
  return canvas
}
