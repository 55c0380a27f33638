import { Document, Logger, NodeIO, type TypedArray } from '@gltf-transform/core'
import { KHRDracoMeshCompression } from '@gltf-transform/extensions'
import draco from 'draco3dgltf'
import type { Geometry } from '@/procgen/meshes/GeometryAccumulator'

export interface TilePart extends Geometry {
  name: string
  material: string
  /** Whether birds collide with it. Its vertices are then stored precisely enough to match the game's walls. */
  solid: boolean
}

/** Bits to store each attribute with. Positions are true to 1.5 cm, or to half of that in tiles with solid parts. */
const precisionOf = (parts: readonly TilePart[]) => ({
  POSITION: parts.some(({ solid }) => solid) ? 17 : 16,
  NORMAL: 10,
  TEX_COORD: 14,
})

let io: Promise<NodeIO> | undefined

/** The reader and writer of tile files, with mesh compression. */
export function tileIO(): Promise<NodeIO> {
  io ??= openIO()
  return io
}

async function openIO(): Promise<NodeIO> {
  return new NodeIO()
    .registerExtensions([KHRDracoMeshCompression])
    .registerDependencies({
      'draco3d.encoder': await draco.createEncoderModule(),
      'draco3d.decoder': await draco.createDecoderModule(),
    })
    .setLogger(new Logger(Logger.Verbosity.ERROR))
}

/** A tile as a binary glTF file. */
export async function writeTile(parts: readonly TilePart[], centre: { x: number; z: number }): Promise<Uint8Array> {
  const document = new Document()
  document.setLogger(new Logger(Logger.Verbosity.ERROR))
  document
    .createExtension(KHRDracoMeshCompression)
    .setRequired(true)
    .setEncoderOptions({
      method: KHRDracoMeshCompression.EncoderMethod.EDGEBREAKER,
      quantizationBits: precisionOf(parts),
    })
  const buffer = document.createBuffer()
  const scene = document.createScene()
  const accessor = (type: 'SCALAR' | 'VEC2' | 'VEC3', array: TypedArray) =>
    document.createAccessor().setType(type).setArray(array).setBuffer(buffer)
  const materials = new Map(
    [...new Set(parts.map(({ material }) => material))].map((name) => [name, document.createMaterial(name)]),
  )

  for (const part of parts) {
    const { normal, uv, uv1, index } = part
    const position = part.solid ? cornersOnGrid(part.position, centre) : part.position
    const primitive = document
      .createPrimitive()
      .setMaterial(materials.get(part.material) ?? null)
      .setAttribute('POSITION', accessor('VEC3', position))
      .setAttribute('NORMAL', accessor('VEC3', normal))
      .setAttribute('TEXCOORD_0', accessor('VEC2', uv))
      .setIndices(accessor('SCALAR', index))
    if (uv1) primitive.setAttribute('TEXCOORD_1', accessor('VEC2', uv1))
    scene.addChild(document.createNode(part.name).setMesh(document.createMesh(part.name).addPrimitive(primitive)))
  }
  return (await tileIO()).writeBinary(document)
}

/**
 * Rounds a coordinate to the grid of 5 cm in the world on which walls are stored. `offset` is the tile's own position.
 */
const onGrid = (value: number, offset: number) => Math.round((value + offset) * 20) / 20 - offset

const cornersOnGrid = (position: Float32Array, { x, z }: { x: number; z: number }) =>
  position.map((value, i) => onGrid(value, [x, 0, z][i % 3]))
