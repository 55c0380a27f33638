import { Document, Logger, NodeIO, type TypedArray } from '@gltf-transform/core'
import { KHRDracoMeshCompression } from '@gltf-transform/extensions'
import draco from 'draco3dgltf'
import type { Geometry } from '@/procgen/meshes/GeometryAccumulator'

export interface TilePart extends Geometry {
  name: string
  material: string
  /** Birds fly into it: its corners must come back from the file exactly as the game's walls expect them. */
  solid: boolean
}

/** Bits for each value. Positions come out true to 3 cm. */
const PRECISION = { POSITION: 16, NORMAL: 10, TEX_COORD: 14 }

let io: Promise<NodeIO> | undefined

/** Writes and reads tiles. */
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

/** A tile as a binary glTF file. Solid parts stay as they are, the rest is compressed. */
export async function writeTile(parts: readonly TilePart[], centre: { x: number; z: number }): Promise<Uint8Array> {
  const document = new Document()
  document.setLogger(new Logger(Logger.Verbosity.ERROR))
  document
    .createExtension(KHRDracoMeshCompression)
    .setRequired(true)
    .setEncoderOptions({ method: KHRDracoMeshCompression.EncoderMethod.EDGEBREAKER, quantizationBits: PRECISION })
  const buffer = document.createBuffer()
  const scene = document.createScene()
  const accessor = (type: 'SCALAR' | 'VEC2' | 'VEC3', array: TypedArray) =>
    document.createAccessor().setType(type).setArray(array).setBuffer(buffer)
  const materials = new Map(
    [...new Set(parts.map(({ material }) => material))].map((name) => [name, document.createMaterial(name)]),
  )

  for (const part of parts) {
    // Without an index a mesh is not compressed.
    const { position, normal, uv, uv1 } = part.solid ? unrolled(part, centre) : part
    const primitive = document
      .createPrimitive()
      .setMaterial(materials.get(part.material) ?? null)
      .setAttribute('POSITION', accessor('VEC3', position))
      .setAttribute('NORMAL', accessor('VEC3', normal))
      .setAttribute('TEXCOORD_0', accessor('VEC2', uv))
    if (uv1) primitive.setAttribute('TEXCOORD_1', accessor('VEC2', uv1))
    if (!part.solid) primitive.setIndices(accessor('SCALAR', part.index))
    scene.addChild(document.createNode(part.name).setMesh(document.createMesh(part.name).addPrimitive(primitive)))
  }
  return (await tileIO()).writeBinary(document)
}

/** Corners lie on a grid of 5 cm in the world, on which walls are stored. */
const onGrid = (value: number, offset = 0) => Math.round((value + offset) * 20) / 20 - offset

function unrolled({ position, normal, uv, uv1, index }: TilePart, centre: { x: number; z: number }) {
  const spread = (array: Float32Array, size: number) => {
    const out = new Float32Array(index.length * size)
    index.forEach((vertex, i) => {
      for (let k = 0; k < size; k++) out[i * size + k] = array[vertex * size + k]
    })
    return out
  }
  const corners = spread(position, 3)
  for (let i = 0; i < corners.length; i += 3) {
    corners[i] = onGrid(corners[i], centre.x)
    corners[i + 1] = onGrid(corners[i + 1])
    corners[i + 2] = onGrid(corners[i + 2], centre.z)
  }
  return { position: corners, normal: spread(normal, 3), uv: spread(uv, 2), uv1: uv1 && spread(uv1, 2) }
}
