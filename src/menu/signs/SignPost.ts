import {
  BoxGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  Group,
  type Intersection,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  ShapeGeometry,
  type Vector3,
} from 'three'
import { Belongings } from '@/core/Belongings'
import type { Face } from './paintFace'
import { createArrowShape, createRoundedRectShape, stretchUv } from './signShapes'
import type { SignStyle } from './signStyle'

/** A board and where it hangs. Lengths are units of the scene, angles radians. */
export interface SignRecord {
  readonly name: string
  readonly text: string
  /** Whether the board has a pointed end. */
  readonly arrow?: boolean
  /** Height of the arm on the post. */
  readonly height: number
  /** Side of the viewer to which the arm points before it is turned by `angle`. */
  readonly direction?: 'right' | 'left'
  /** Turn of the arm around the post. */
  readonly angle?: number
  readonly scale?: number
  /** Extra length of the arm. */
  readonly armExtra?: number
}

interface Sign {
  readonly name: string
  readonly icon: Face['icon']
  readonly arm: Group
  readonly board: Group
  readonly swayPhase: number
  /** Distance from the post to the middle of the board at its normal size. */
  readonly distance: number
  /** Distance from the middle of the board to the end of its arm. */
  readonly innerEdge: number
  scale: number
  targetScale: number
}

const DARK_METAL = 0x2a2a2a
const POST_RADIUS = 0.06
/** Length of the post below its origin. */
const FOOT = 1.2
/** Extra length at the foot of the post, so that its end is never seen. */
const BURIED = 4
const ARM = { length: 0.15, thickness: 0.04 }
const BEVEL = 0.005
/** Gap between a board and the painted face on it. */
const FACE_GAP = 0.002
const HOVERED_SCALE = 1.08

/** A post with boards that sway in the wind, and grow while the player points at them or has them in focus. */
export class SignPost {
  readonly group = new Group()
  readonly signs: Sign[] = []
  readonly #disposables = new Belongings()
  readonly #metal: MeshStandardMaterial
  readonly #wood: MeshStandardMaterial
  #time = 0

  /**
   * `viewRight`: the direction to the viewer's right. `isSeenFromBehind`: the boards have their faces on their backs.
   */
  constructor(
    readonly style: SignStyle,
    readonly viewRight: Vector3,
    readonly isSeenFromBehind = false,
  ) {
    const { postHeight, postMetalness, postRoughness, signBorderMetalness, signBorderRoughness } = style
    const paint = this.#disposables.keep(
      new MeshStandardMaterial({ color: DARK_METAL, metalness: postMetalness, roughness: postRoughness }),
    )
    const pole = this.#disposables.keep(new CylinderGeometry(POST_RADIUS, POST_RADIUS, postHeight + BURIED, 16))
    const post = new Mesh(pole, paint)
    post.position.y = (postHeight - BURIED) / 2 - FOOT
    this.group.add(post)
    this.#metal = this.#disposables.keep(
      new MeshStandardMaterial({ color: DARK_METAL, metalness: 0.9, roughness: 0.3 }),
    )
    this.#wood = this.#disposables.keep(
      new MeshStandardMaterial({ color: 0x1a1a1a, metalness: signBorderMetalness, roughness: signBorderRoughness }),
    )
  }

  addSign(record: SignRecord, face: Face): void {
    const { style } = this
    const length = POST_RADIUS + ARM.length + style.poleDistanceOffset + style.armOffset + (record.armExtra ?? 0)
    const arm = new Group()
    arm.position.y = record.height
    arm.rotation.y = yawOf(record, this.viewRight)
    arm.scale.setScalar(record.scale ?? 1)
    const beam = this.#disposables.keep(
      new BoxGeometry(length, ARM.thickness, ARM.thickness).translate(length / 2, 0, 0),
    )
    arm.add(new Mesh(beam, this.#metal))

    const innerEdge = face.width / 2 + style.borderWidth
    const distance = length + innerEdge
    const board = this.#createBoard(face)
    board.position.x = distance
    arm.add(board)
    this.group.add(arm)
    const swayPhase = Math.random() * 2 * Math.PI
    const { name } = record
    this.signs.push({ name, icon: face.icon, arm, board, swayPhase, distance, innerEdge, scale: 1, targetScale: 1 })
  }

  /** Lets the sign with this name grow, and all others return to their normal size. */
  setHoveredSign(name: string | null): void {
    for (const sign of this.signs) sign.targetScale = sign.name === name ? HOVERED_SCALE : 1
  }

  /** Moves the signs by one frame. `swayAmount` is radians, `swaySpeed` radians per second. */
  update(dt: number, { swaySpeed, swayAmount }: { swaySpeed: number; swayAmount: number }): void {
    this.#time += dt
    for (const sign of this.signs) {
      const { arm, board, swayPhase, distance, innerEdge, targetScale } = sign
      const phase = this.#time * swaySpeed
      arm.rotation.z = Math.sin(phase + swayPhase) * swayAmount
      arm.rotation.x = Math.cos(0.7 * phase + swayPhase) * swayAmount * 0.3
      if (sign.scale === targetScale) continue
      sign.scale += (targetScale - sign.scale) * (1 - Math.exp(-12 * dt))
      if (Math.abs(targetScale - sign.scale) < 0.001) sign.scale = targetScale
      board.scale.setScalar(sign.scale)
      board.position.x = distance + (sign.scale - 1) * innerEdge // the board grows outwards and stays on its arm
    }
  }

  /** The sign that a ray has hit, and whether it has hit the icon. */
  signAt({ object, uv }: Intersection): { name: string; isIcon: boolean } | null {
    const sign = this.signs.find(({ board }) => board === object.parent)
    if (!sign) return null
    const [from, to] = sign.icon ?? [1, 0]
    const isFace = (object as Mesh).material !== this.#wood
    return { name: sign.name, isIcon: isFace && uv !== undefined && uv.x >= from && uv.x <= to }
  }

  dispose(): void {
    this.group.removeFromParent()
    this.#disposables.dispose()
  }

  #createBoard({ texture, width, point }: Face): Group {
    const { signHeight: height, signDepth, cornerRadius, borderWidth: rim, ...style } = this.style
    const outline = point
      ? createArrowShape(width + 2 * rim, height + 2 * rim, cornerRadius, point + rim)
      : createRoundedRectShape(width + 2 * rim, height + 2 * rim, cornerRadius)
    const solid = new ExtrudeGeometry(outline, {
      depth: signDepth,
      bevelThickness: BEVEL,
      bevelSize: BEVEL,
      bevelSegments: 2,
    })
    const wood = new Mesh(this.#disposables.keep(solid.translate(0, 0, -signDepth)), this.#wood)

    const radius = Math.max(0, cornerRadius - rim)
    const sheet = point
      ? stretchUv(new ShapeGeometry(createArrowShape(width, height, radius, point)))
      : new PlaneGeometry(width, height)
    const paper = new MeshStandardMaterial({
      map: this.#disposables.keep(texture),
      metalness: style.signMetalness,
      roughness: style.signRoughness,
      emissive: 'white',
      emissiveMap: texture,
      emissiveIntensity: style.signEmissiveIntensity,
      transparent: true,
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -1,
    })
    const face = new Mesh(this.#disposables.keep(sheet), this.#disposables.keep(paper))
    face.position.z = BEVEL + FACE_GAP
    if (this.isSeenFromBehind) {
      face.position.z = -signDepth - BEVEL - FACE_GAP
      face.rotation.y = Math.PI
    }
    return new Group().add(wood, face)
  }
}

/**
 * Turn of an arm around its post. An arm that would point to the viewer's left is mirrored, so that every board hangs
 * on the right of its post and shows the viewer its front.
 */
export function yawOf({ direction, angle = 0 }: Pick<SignRecord, 'direction' | 'angle'>, { x, z }: Vector3): number {
  const side = (direction === 'left' ? -1 : 1) / Math.hypot(x, z)
  return Math.asin(-side * (x * Math.sin(angle) + z * Math.cos(angle)))
}
