/*
 * Turns a surface into the bytes of a binary glTF file. Positions, normals and triangles become
 * the attributes of one mesh, all in the order of the surface's vertices. Given a clip, it also
 * writes the bones as nodes, binds the mesh to them and samples the clip into animation tracks.
 * The order of `skeleton` ties these parts together: joint numbers, inverse bind matrices and the
 * joints of the skin must all follow it.
 */
import { type Accessor, Document, type Node, NodeIO } from '@gltf-transform/core'
import { Matrix4, type Quaternion, Vector3 } from 'three'
import type { Surface } from './Surface'
import { type Bone, localTransform, skeleton, type Turns } from './skeleton'
import { vertexNormals } from './vertexNormals'

export interface Clip {
  name: string
  length: number // seconds
  frames: number
  /** The pose at a moment of the clip, 0 to 1. `heave` lifts the body bone. */
  pose(moment: number): { turns: Turns; heave: number }
}

/** A bird as a binary glTF file: one mesh with one material. With a clip the file also has the skeleton. */
export async function toGlb(name: string, surface: Surface, clip?: Clip): Promise<Uint8Array> {
  const document = new Document()
  // All accessors share this one buffer, since a binary glTF file has room for just one.
  const buffer = document.createBuffer()
  const accessor = (
    type: 'SCALAR' | 'VEC2' | 'VEC3' | 'VEC4' | 'MAT4',
    array: Float32Array | Uint16Array | Uint8Array,
  ) => document.createAccessor().setType(type).setArray(array).setBuffer(buffer)

  const positions = new Float32Array(surface.vertices.flatMap(({ at }) => at.toArray()))
  const plumage = document
    .createMaterial('Plumage')
    .setBaseColorFactor([0.2, 0.23, 0.3, 1])
    .setRoughnessFactor(0.6)
    .setMetallicFactor(0)
  // The indices have 16 bits, so a surface may have at most 65536 vertices; higher indices would
  // wrap around and join the wrong corners.
  const primitive = document
    .createPrimitive()
    .setAttribute('POSITION', accessor('VEC3', positions))
    .setAttribute('NORMAL', accessor('VEC3', vertexNormals(positions, surface.triangles)))
    .setIndices(accessor('SCALAR', new Uint16Array(surface.triangles)))
    .setMaterial(plumage)
  // The first vertex decides for the whole surface: either all vertices have a `uv` or none.
  if (surface.vertices[0].uv) {
    const places = new Float32Array(surface.vertices.flatMap(({ uv }) => uv as [number, number]))
    primitive.setAttribute('TEXCOORD_0', accessor('VEC2', places))
  }
  const mesh = document.createNode(name).setMesh(document.createMesh(name).addPrimitive(primitive))
  const scene = document.createScene(name).addChild(mesh)

  if (clip) {
    const nodes = new Map<string, Node>()
    for (const bone of skeleton) {
      const { at, turn } = localTransform(bone)
      const node = document.createNode(bone.node).setTranslation(at.toArray()).setRotation(quaternion(turn))
      nodes.set(bone.name, node)
      // A parent has to come before its children in `skeleton`. Otherwise it is not in the map
      // yet, and the child would silently be left out of the scene.
      if (bone.parent === null) scene.addChild(node)
      else nodes.get(bone.parent)?.addChild(node)
    }
    const { joints, weights } = influences(surface)
    primitive.setAttribute('JOINTS_0', accessor('VEC4', joints))
    // Normalized, 65535 is read as a share of 1.
    primitive.setAttribute('WEIGHTS_0', accessor('VEC4', weights).setNormalized(true))
    const skin = document.createSkin('Skeleton').setInverseBindMatrices(accessor('MAT4', inverseBindMatrices()))
    // A map keeps the order of insertion, so joint i is bone i of `skeleton`, as `influences` and
    // `inverseBindMatrices` assume.
    for (const node of nodes.values()) skin.addJoint(node)
    mesh.setSkin(skin)
    animate(document, clip, nodes, accessor)
  }
  return new NodeIO().writeBinary(document)
}

const quaternion = ({ x, y, z, w }: Quaternion): [number, number, number, number] => [x, y, z, w]

/**
 * Undoes the rest pose of each bone, whose `at` and `axes` are taken in the space of the model, so
 * that a vertex moves only by how far its bones have left that pose.
 */
function inverseBindMatrices(): Float32Array {
  const one = new Vector3(1, 1, 1)
  return new Float32Array(
    skeleton.flatMap(({ at, axes }) => [...new Matrix4().compose(at, axes, one).invert().elements]),
  )
}

/** The four strongest bones of every vertex, with shares that add up to 65535. */
function influences({ vertices }: Surface): { joints: Uint8Array; weights: Uint16Array } {
  const index = new Map(skeleton.map(({ name }, i) => [name, i]))
  const joints = new Uint8Array(vertices.length * 4)
  const weights = new Uint16Array(vertices.length * 4)
  for (const [i, { bones }] of vertices.entries()) {
    const strongest = Object.entries(bones)
      .sort(([, a], [, b]) => b - a)
      .slice(0, 4)
    const sum = strongest.reduce((total, [, share]) => total + share, 0)
    // The last bone takes what rounding has left over. Shares of 0.5, 0.25 and 0.25 become 32768,
    // 16384 and 16383.
    let left = 65535
    for (const [k, [bone, share]] of strongest.entries()) {
      const weight = k === strongest.length - 1 ? left : Math.round((65535 * share) / sum)
      left -= weight
      // Slots without weight name joint 0, as the unfilled ones do. Joint numbers are bytes, so
      // the skeleton may have at most 256 bones.
      joints[i * 4 + k] = weight === 0 ? 0 : (index.get(bone) as number)
      weights[i * 4 + k] = weight
    }
  }
  return { joints, weights }
}

type MakeAccessor = (type: 'SCALAR' | 'VEC3' | 'VEC4', array: Float32Array) => Accessor

function animate(document: Document, clip: Clip, nodes: Map<string, Node>, accessor: MakeAccessor): void {
  // One moment more than there are frames, so that both ends of the clip have a key: 4 frames give
  // 0, 0.25, 0.5, 0.75 and 1.
  const moments = Array.from({ length: clip.frames + 1 }, (_, i) => i / clip.frames)
  const poses = moments.map((moment) => clip.pose(moment))
  const times = accessor('SCALAR', new Float32Array(moments.map((moment) => moment * clip.length)))
  const animation = document.createAnimation(clip.name)
  const track = (bone: Bone, path: 'rotation' | 'translation', output: Accessor) => {
    const sampler = document.createAnimationSampler().setInput(times).setOutput(output).setInterpolation('LINEAR')
    const target = nodes.get(bone.name) as Node
    const channel = document.createAnimationChannel().setTargetNode(target).setTargetPath(path).setSampler(sampler)
    animation.addSampler(sampler).addChannel(channel)
  }
  for (const bone of skeleton) {
    // Only the first pose is asked, so a bone that turns later in the clip must already be named
    // there, if only with its rest angle.
    if (!poses[0].turns[bone.name]) continue
    const turns = poses.flatMap(({ turns }) => quaternion(localTransform(bone, turns).turn))
    track(bone, 'rotation', accessor('VEC4', new Float32Array(turns)))
  }
  const [body] = skeleton
  // A track replaces the translation of the node instead of adding to it, hence the rest position
  // is included. Taking `at` as the local position is right only because the first bone has no
  // parent.
  const places = poses.flatMap(({ heave }) => [body.at.x, body.at.y + heave, body.at.z])
  track(body, 'translation', accessor('VEC3', new Float32Array(places)))
}
