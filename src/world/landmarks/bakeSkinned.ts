import { BufferAttribute, BufferGeometry, Matrix4, Mesh, type Object3D, type SkinnedMesh, Vector3 } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'
import { isSkinnedMesh } from '@/core/threeKinds'

/** Replaces skinned meshes by plain meshes in their current pose. */
export function bakeSkinned(root: Object3D): void {
  root.updateWorldMatrix(true, true)
  const toRoot = new Matrix4().copy(root.matrixWorld).invert()
  const skinned: SkinnedMesh[] = []
  root.traverse((mesh) => {
    if (isSkinnedMesh(mesh)) skinned.push(mesh)
  })
  if (!skinned.length) return
  const posed = skinned.map((mesh) => {
    const geometry = freeze(mesh)
    geometry.applyMatrix4(new Matrix4().multiplyMatrices(toRoot, mesh.matrixWorld))
    mesh.removeFromParent()
    mesh.geometry.dispose()
    mesh.skeleton.dispose()
    return geometry
  })
  const merged = posed.length > 1 && areAlike(posed) ? mergeGeometries(posed) : null
  if (merged) {
    for (const geometry of posed) geometry.dispose()
    root.add(named(new Mesh(merged, skinned[0].material), `${root.name || 'static'}_baked`))
  } else {
    skinned.forEach((mesh, i) => {
      root.add(named(new Mesh(posed[i], mesh.material), mesh.name))
    })
  }
}

function freeze(mesh: SkinnedMesh): BufferGeometry {
  const { index, attributes } = mesh.geometry
  const corner = new Vector3()
  const positions = new Float32Array(3 * attributes.position.count)
  mesh.skeleton.update()
  for (let i = 0; i < attributes.position.count; i++) mesh.getVertexPosition(i, corner).toArray(positions, 3 * i)
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(positions, 3))
  if (index) geometry.setIndex(index.clone())
  if (attributes.uv) geometry.setAttribute('uv', attributes.uv.clone())
  geometry.computeVertexNormals()
  return geometry
}

const areAlike = ([first, ...others]: BufferGeometry[]): boolean =>
  first.index !== null && others.every((other) => other.index && other.hasAttribute('uv') === first.hasAttribute('uv'))

function named<Part extends Object3D>(part: Part, name: string): Part {
  part.name = name
  return part
}
