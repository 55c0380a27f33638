import { Document, NodeIO, TextureInfo } from '@gltf-transform/core'
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'
import { Matrix4, Vector3 } from 'three'
import { clamp } from '@/core/maths'
import { mulberry32 } from '@/core/prng'
import { type Clump, growWood } from './growWood'

const SEED = 7
const TEXTURE_SIZE = 256
/**
 * Height of the bark along the upper edge of the texture, pixels. Trees sway by the position on the texture, so that
 * wood hardly moves.
 */
const BARK_ROWS = 12

/**
 * The silhouette of a street tree: limbs that fork, and twigs of leaves with sky between them. Its foot is the origin.
 * Its crown stays below 12 units, so that it doesn't cover what posters have above it.
 */
export async function tree(): Promise<Uint8Array> {
  const wood = new TreeMesh()

  const document = new Document()
  const buffer = document.createBuffer()
  const accessor = (type: 'SCALAR' | 'VEC2' | 'VEC3', array: Float32Array | Uint16Array) =>
    document.createAccessor().setType(type).setArray(array).setBuffer(buffer)
  const foliage = document
    .createTexture('Foliage')
    .setImage(await paintTwig())
    .setMimeType('image/png')
  const material = document
    .createMaterial('Foliage')
    .setBaseColorTexture(foliage)
    .setAlphaMode('MASK')
    .setDoubleSided(true)
    .setMetallicFactor(0)
  // No mipmaps: in them the leaves would blur into lumps.
  material.getBaseColorTextureInfo()?.setMinFilter(TextureInfo.MinFilter.LINEAR)
  const primitive = document
    .createPrimitive()
    .setAttribute('POSITION', accessor('VEC3', new Float32Array(wood.places)))
    .setAttribute('TEXCOORD_0', accessor('VEC2', new Float32Array(wood.uvs)))
    .setIndices(accessor('SCALAR', new Uint16Array(wood.triangles)))
    .setMaterial(material)
  const node = document.createNode('Tree').setMesh(document.createMesh('Tree').addPrimitive(primitive))
  document.createScene('Tree').addChild(node)
  return new NodeIO().writeBinary(document)
}

/** The clumps of leaves that form the crown, with sky between them. */
const CLUMPS: readonly Clump[] = [
  [-3.2, 6.3, 0.6, 1],
  [-1.9, 7.6, -0.8, 1.2],
  [-0.9, 6.4, 1.6, 0.9],
  [-0.3, 8.7, 0.4, 1.2],
  [1.1, 7.2, -1.4, 1],
  [1.5, 9.2, 0.6, 1.2],
  [2.4, 6.5, 1, 0.9],
  [3.2, 8.4, -0.5, 1.2],
  [4.3, 7.2, 0.7, 0.9],
].map(([x, y, z, radius]) => ({ middle: new Vector3(x, y, z), radius }))

class TreeMesh {
  readonly places: number[] = []
  readonly uvs: number[] = []
  readonly triangles: number[] = []
  readonly #random = mulberry32(SEED)

  constructor() {
    for (const { at, parent, radius } of growWood(new Vector3(0.25, 3.6, 0.1), CLUMPS, this.#random)) {
      if (parent) this.#limb(parent.at, at, parent.radius, radius)
      if (radius < 0.05) this.#leaves(at, 0.45 + 0.4 * this.#random())
    }
  }

  /** Adds a limb. It begins a little before its joint, so that bends have no notch. */
  #limb(joint: Vector3, to: Vector3, radius: number, endRadius: number): void {
    const from = joint.clone().addScaledVector(to.clone().sub(joint).normalize(), -0.6 * radius)
    const first = this.places.length / 3
    const around = radius > 0.1 ? 6 : 3
    const turned = new Matrix4().lookAt(from, to, new Vector3(0.3, 0.1, 1))
    for (const [at, size] of [
      [from, radius],
      [to, endRadius],
    ] as const) {
      for (let i = 0; i < around; i++) {
        const angle = (2 * Math.PI * i) / around
        const out = new Vector3(Math.cos(angle) * size, Math.sin(angle) * size, 0).applyMatrix4(turned)
        this.places.push(...out.add(at).toArray())
        this.uvs.push(0.5, (0.4 * BARK_ROWS) / TEXTURE_SIZE)
      }
    }
    for (let i = 0; i < around; i++) {
      const next = (i + 1) % around
      this.triangles.push(first + i, first + next, first + around + next)
      this.triangles.push(first + i, first + around + next, first + around + i)
    }
  }

  /** Adds a square that shows a twig, turned at random. */
  #leaves(at: Vector3, size: number): void {
    const first = this.places.length / 3
    const random = this.#random
    const across = new Vector3(random() - 0.5, 0.4 * (random() - 0.5), random() - 0.5).normalize()
    const up = new Vector3(random() - 0.5, random() + 0.2, random() - 0.5).cross(across).cross(across).normalize()
    for (const [u, v] of [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]) {
      const corner = at.clone().addScaledVector(across, (u - 0.5) * size)
      this.places.push(...corner.addScaledVector(up, (v - 0.5) * size).toArray())
      this.uvs.push(clamp(u, 0.01, 0.99), clamp(v, (BARK_ROWS + 4) / TEXTURE_SIZE, 0.99))
    }
    this.triangles.push(first, first + 1, first + 2, first, first + 2, first + 3)
  }
}

/** Paints the texture: a white twig on a transparent ground, since only its outline is seen. */
function paintTwig(): Promise<Uint8Array> {
  const random = mulberry32(SEED)
  const canvas = createCanvas(TEXTURE_SIZE / 2, TEXTURE_SIZE / 2) // as many pixels as a twig has on the screen
  const context = canvas.getContext('2d')
  context.scale(0.5, 0.5)
  context.fillStyle = context.strokeStyle = 'white'
  context.fillRect(0, 0, TEXTURE_SIZE, BARK_ROWS)
  context.translate(TEXTURE_SIZE / 2, 0)
  context.lineWidth = 3
  for (let leaf = 0; leaf < 15; leaf++) {
    const y = TEXTURE_SIZE - 20 - leaf * 13
    const side = leaf % 2 ? 1 : -1
    const angle = side * (0.5 + 0.9 * random())
    drawLeaf(context, 6 * Math.sin(leaf), y, angle, 62 + 28 * random())
  }
  context.beginPath()
  context.moveTo(0, TEXTURE_SIZE - 4)
  context.lineTo(0, 60)
  context.stroke()
  return canvas.encode('png')
}

function drawLeaf(context: SKRSContext2D, x: number, y: number, angle: number, length: number): void {
  context.save()
  context.translate(x, y)
  context.rotate(angle)
  context.beginPath()
  context.moveTo(0, 0)
  context.bezierCurveTo(0.3 * length, -0.25 * length, 0.2 * length, -0.75 * length, 0, -length)
  context.bezierCurveTo(-0.2 * length, -0.75 * length, -0.3 * length, -0.25 * length, 0, 0)
  context.fill()
  context.restore()
}
