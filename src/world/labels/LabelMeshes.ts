import {
  BoxGeometry,
  type BufferGeometry,
  DynamicDrawUsage,
  Group,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
  type Texture,
  Vector2,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { GameConstants } from '@/core/GameConstants'
import { worldEdgeUniforms } from '@/render/city/surface'
import { ORDER_ON_ROADS } from '../levels'
import areaFragment from './area.frag.glsl?raw'
import { type Label, type LabelKind, TYPES } from './labels'
import nameVertex from './name.vert.glsl?raw'
import plaqueFragment from './plaque.frag.glsl?raw'
import poleFragment from './pole.frag.glsl?raw'
import poleVertex from './pole.vert.glsl?raw'
import { SIGN_HEIGHT } from './signs'
import streetFragment from './street.frag.glsl?raw'
import strips from './strips.glsl?raw'
import { STRIP_DEFINES, type TextAtlas } from './TextAtlas'

/** Margins around a text as shares of the size of its letters, with room for its shadow or for the plate of a sign. */
const MARGIN: Record<LabelKind, { across: number; up: number }> = {
  street: { across: 0.3, up: 1.3 },
  area: { across: 0.8, up: 1.45 },
  landmark: { across: 170 / 56, up: 196 / 56 },
}

/** Largest number of labels of one kind that can be visible at once. */
const MOST = 1024
/** Numbers per label, for the shader attributes `place`, `board` and `face`. */
const ROW = 12

/** Instance data of all visible labels of one kind. */
class Rows extends InstancedInterleavedBuffer {
  length = 0

  constructor() {
    super(new Float32Array(ROW * MOST), ROW)
    this.setUsage(DynamicDrawUsage)
  }

  push({ kind, x, y, z, turn, pole, letters, opacity }: Label, isDiscovered: boolean): void {
    if (this.length === MOST) return
    const { strip, width, fontSize } = letters
    const across = width + MARGIN[kind].across * fontSize
    const up = MARGIN[kind].up * fontSize
    const scale = TYPES[kind].size / fontSize
    const start = ROW * this.length++
    const { array } = this
    array[start] = x
    array[start + 1] = y
    array[start + 2] = z
    array[start + 3] = kind === 'landmark' ? pole : turn
    array[start + 4] = across * scale
    array[start + 5] = up * scale
    array[start + 6] = strip
    array[start + 7] = opacity
    array[start + 8] = across
    array[start + 9] = up
    array[start + 10] = fontSize
    array[start + 11] = Number(isDiscovered)
  }

  /** Uploads the data to the graphics card. */
  send(): void {
    this.clearUpdateRanges()
    this.addUpdateRange(0, ROW * this.length)
    this.needsUpdate = true
  }
}

/** Draws the visible labels: each kind in one draw call, and the poles of the signs in another. */
export class LabelMeshes {
  /** Belongs in the city's container. Heights inside are world heights while no dive raises the city. */
  readonly container = new Group()
  /** The names of areas. Where they can fade behind buildings, they are drawn later, over the finished picture. */
  readonly areas: Mesh<InstancedBufferGeometry, ShaderMaterial>
  readonly areaUniforms = {
    tSceneDepth: { value: null as Texture | null },
    sceneDepthEnabled: { value: 0 },
    cameraNear: { value: 1 },
    cameraFar: { value: 2500 },
    screenResolution: { value: new Vector2(1, 1) },
  }
  readonly #disposables = new Belongings()
  readonly #rows: Record<LabelKind, Rows> = { street: new Rows(), area: new Rows(), landmark: new Rows() }

  constructor(readonly atlas: TextAtlas) {
    const board = this.#disposables.keep(new PlaneGeometry())
    const pole = this.#disposables.keep(new BoxGeometry())
    const onGround = { ON_GROUND: '' }
    const streets = this.#createMesh('street', board, nameVertex, strips + streetFragment, onGround)
    streets.material.polygonOffset = true
    streets.material.polygonOffsetFactor = streets.material.polygonOffsetUnits = -1
    this.areas = this.#createMesh('area', board, nameVertex, strips + areaFragment, onGround, this.areaUniforms)
    this.areas.material.depthTest = false
    const poles = this.#createMesh('landmark', pole, poleVertex, poleFragment, { SIGN_HEIGHT: SIGN_HEIGHT.toFixed(1) })
    const plaques = this.#createMesh('landmark', board, nameVertex, strips + plaqueFragment)
    this.container.add(streets, this.areas, poles, plaques)
    this.container.position.y = -GameConstants.SCENE.GROUND_LEVEL_OFFSET
  }

  /** Sets the visible labels. Pass the farthest first, since they are drawn in this order. */
  show(labels: readonly Label[], discovered: ReadonlySet<string>): void {
    const rows = this.#rows
    for (const kind in rows) rows[kind as LabelKind].length = 0
    for (const label of labels) rows[label.kind].push(label, discovered.has(label.key))
    for (const kind in rows) rows[kind as LabelKind].send()
    for (const mesh of this.container.children as (typeof this.areas)[]) {
      mesh.geometry.instanceCount = mesh.userData.rows.length
      mesh.visible = mesh.geometry.instanceCount > 0
    }
  }

  dispose(): void {
    this.container.removeFromParent()
    this.#disposables.dispose()
  }

  #createMesh(
    kind: LabelKind,
    shape: BufferGeometry,
    vertexShader: string,
    fragmentShader: string,
    defines: Record<string, string> = {},
    uniforms = {},
  ): Mesh<InstancedBufferGeometry, ShaderMaterial> {
    const rows = this.#rows[kind]
    const geometry = this.#disposables.keep(new InstancedBufferGeometry())
    geometry.setIndex(shape.index)
    geometry.setAttribute('position', shape.getAttribute('position'))
    for (const [i, name] of ['place', 'board', 'face'].entries())
      geometry.setAttribute(name, new InterleavedBufferAttribute(rows, 4, 4 * i))
    const material = new ShaderMaterial({
      vertexShader,
      fragmentShader,
      defines: { ...STRIP_DEFINES, ...defines },
      uniforms: { ...uniforms, ...worldEdgeUniforms(), strips: this.atlas.uniform },
      transparent: true,
      depthWrite: false,
    })
    const mesh = new Mesh(geometry, this.#disposables.keep(material))
    mesh.frustumCulled = false
    mesh.renderOrder = ORDER_ON_ROADS
    mesh.visible = false // until there is a label
    mesh.userData.rows = rows
    return mesh
  }
}
