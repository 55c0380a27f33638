import {
  CylinderGeometry,
  ExtrudeGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Shape,
  ShapeGeometry,
  Vector2,
} from 'three'
import type { Belongings } from '@/core/Belongings'
import { createArrowShape, createRoundedRectShape, stretchUv } from '@/menu/signs/signShapes'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER } from '../../picture/layers'
import type { RimLight } from '../rimLight/RimLight'
import { paintSignFace } from './paintSign'
import { POINT_DEPTH, type SignPlan } from './SignPlan'

const BEVEL = 0.005
const FACE_GAP = 0.01
const RIVET = { radius: 0.025, length: 0.02 }

/** Creates a street sign: a border, a face on either side, rivets and a shadow. Its front is at z = 0. */
export function createBoard(
  params: CapsuleParams,
  plan: SignPlan,
  hasText: boolean,
  rimLight: RimLight,
  disposables: Belongings,
): Group {
  const { signDepth, borderWidth, cornerRadius, signAdvancedMaterialEnabled: isTuned } = params
  const [width, height] = [plan.width + 2 * borderWidth, plan.height + 2 * borderWidth]
  const outline = createOutline(width, height, cornerRadius, Math.sign(plan.point) * POINT_DEPTH * height)
  const metal = (metalness: number, roughness: number) =>
    disposables.keep(
      new MeshStandardMaterial({
        color: params.borderColor,
        metalness: isTuned ? params.signBorderMetalness : metalness,
        roughness: isTuned ? params.signBorderRoughness : roughness,
        emissive: isTuned ? params.signBorderEmissive : 'black',
      }),
    )

  const block = new ExtrudeGeometry(outline, {
    depth: signDepth,
    bevelThickness: BEVEL,
    bevelSize: BEVEL,
    bevelSegments: 2,
  })
  const border = new Mesh(disposables.keep(block.translate(0, 0, -signDepth - BEVEL)), metal(0.2, 0.55))
  rimLight.shineOn(border.material)
  const board = new Group().add(border)

  for (const side of ['front', 'back'] as const) {
    const point = side === 'front' ? plan.point : -plan.point
    const sheet = createOutline(plan.width, plan.height, Math.max(0, cornerRadius - borderWidth), point)
    const map = disposables.keep(paintSignFace(params, plan, side, hasText))
    const paper = isTuned
      ? new MeshStandardMaterial({
          map,
          roughness: params.signFaceRoughness,
          metalness: params.signFaceMetalness,
          emissive: params.signFaceEmissive,
          emissiveIntensity: params.signFaceEmissiveIntensity,
          emissiveMap: params.signFaceEmissiveMapEnabled ? map : null,
        })
      : new MeshBasicMaterial({ map })
    const face = new Mesh(disposables.keep(stretchUv(new ShapeGeometry(sheet))), disposables.keep(paper))
    face.position.z = FACE_GAP
    if (side === 'back') {
      face.position.z = -signDepth - 2 * BEVEL - FACE_GAP
      face.rotation.y = Math.PI
    }
    face.renderOrder = 1
    board.add(face)
  }

  if (params.signRivets) {
    const rivet = disposables.keep(
      new CylinderGeometry(RIVET.radius, RIVET.radius, RIVET.length, 12).rotateX(Math.PI / 2),
    )
    const material = metal(0.7, 0.3)
    for (const [x, y] of placeRivets(plan, cornerRadius)) {
      const mesh = new Mesh(rivet, material)
      mesh.position.set(x, y, 0.02)
      board.add(mesh)
    }
  }
  enableLayers(board, FOREGROUND_LAYER)

  if (params.signDropShadowEnabled && params.signDropShadowOpacity > 0) {
    const dark = { color: 'black', transparent: true, opacity: params.signDropShadowOpacity, depthWrite: false }
    const shadow = new Mesh(disposables.keep(new ShapeGeometry(outline)), disposables.keep(new MeshBasicMaterial(dark)))
    const [x, y] = [params.signDropShadowOffsetX * plan.height, -params.signDropShadowOffsetY * plan.height]
    shadow.position.set(x, y, -signDepth - 2 * BEVEL - 0.012)
    const size = Math.max(1, params.signDropShadowScale)
    shadow.scale.set(size, size, 1)
    shadow.renderOrder = -1
    board.add(shadow)
  }
  return board
}

/**
 * Creates the outline of a board around the origin. `point` is the length of an arrow's point, negative when it points
 * to the left.
 */
function createOutline(width: number, height: number, radius: number, point: number): Shape {
  if (!point) return createRoundedRectShape(width, height, radius)
  const arrow = createArrowShape(width, height, radius, Math.abs(point))
  return point > 0 ? arrow : new Shape(arrow.getPoints().map(({ x, y }) => new Vector2(-x, y)))
}

/** Positions of the rivets: one in the point of an arrow, and one in each corner. */
export function placeRivets({ width, height, point }: SignPlan, cornerRadius: number): [x: number, y: number][] {
  const [x, y] = [width / 2 - 0.7 * cornerRadius, height / 2 - 0.7 * cornerRadius]
  const corners: [number, number][] = [
    [-x, y],
    [x, y],
    [-x, -y],
    [x, -y],
  ]
  return point ? [[(Math.sign(point) * width) / 2 + 0.72 * point, 0], ...corners] : corners
}
