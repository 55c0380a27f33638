import {
  BufferAttribute,
  BufferGeometry,
  Group,
  InterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  Raycaster,
  type Scene,
  Vector3,
  type WebGLRenderer,
} from 'three'
import { expect, it } from 'vitest'
import { applyDivision, BlockMesh, joinMeshes, mergeMeshes, trianglesOf } from './BlockMesh'
import { divideTriangles } from './divideTriangles'

/** A mesh with a triangle at each x position, one metre wide. */
function row(places: readonly number[]) {
  const corners = places.flatMap((x) => [x, 0, 0, x + 1, 0, 0, x, 1, 0])
  const geometry = new BufferGeometry()
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(corners), 3))
  geometry.setIndex(places.flatMap((_, i) => [3 * i, 3 * i + 1, 3 * i + 2]))
  return new Mesh(geometry, new MeshBasicMaterial())
}

const inBlocks = (mesh: ReturnType<typeof row>) =>
  new BlockMesh(mesh, applyDivision(mesh.geometry, divideTriangles(trianglesOf(mesh.geometry), 100)))

/** The positions of the drawn triangles, the first one first. The camera looks along −z, 50 m away from the row. */
function drawnFrom(x: number, mesh: BlockMesh, fov = 60) {
  const camera = new PerspectiveCamera(fov, 1, 1, 1000)
  camera.position.set(x, 0, 50)
  camera.updateMatrixWorld()
  mesh.updateMatrixWorld()
  mesh.onBeforeRender({} as WebGLRenderer, {} as Scene, camera)
  const corners = mesh.geometry.index?.array ?? new Uint16Array()
  const seen: number[] = []
  for (let block = 0; block < mesh._multiDrawCount; block++) {
    const first = mesh._multiDrawStarts[block] / corners.BYTES_PER_ELEMENT
    for (let i = first; i < first + mesh._multiDrawCounts[block]; i += 3) {
      seen.push(mesh.geometry.attributes.position.getX(corners[i]))
    }
  }
  return seen
}

it('draws only the blocks that the camera sees, wherever the mesh is', () => {
  const mesh = inBlocks(row([950, 20, 510, 30, 980, 520, 960]))
  expect(drawnFrom(25, mesh)).toEqual([20, 30])
  expect(drawnFrom(515, mesh)).toEqual([510, 520])
  expect(drawnFrom(970, mesh)).toEqual([950, 980, 960])
  expect(drawnFrom(300, mesh)).toEqual([])
  mesh.position.x = 1000
  expect(drawnFrom(1515, mesh)).toEqual([510, 520])
})

it('draws near blocks first', () => {
  const mesh = inBlocks(row([850, 50, 450]))
  expect(drawnFrom(0, mesh, 178)).toEqual([50, 450, 850])
  expect(drawnFrom(900, mesh, 178)).toEqual([850, 450, 50])
})

it('draws several meshes as one, without those that are hidden', () => {
  const [near, far] = [row([0, 5]), row([0])]
  far.position.x = 100
  const corners = new InterleavedBuffer(new Float32Array([0, 0, 0, 9, 1, 0, 0, 9, 0, 1, 0, 9]), 4) // interleaved
  const small = new Mesh(
    new BufferGeometry().setAttribute('position', new InterleavedBufferAttribute(corners, 3, 0)),
    near.material,
  )
  small.position.x = 200
  const root = new Group().add(near, new Group().add(far), small).translateX(1000)
  joinMeshes(root, [near, far, small])
  root.updateMatrixWorld()
  const hits = () =>
    [5, 100, 200].map(
      (x) => new Raycaster(new Vector3(1000.2 + x, 0.2, 9), new Vector3(0, 0, -1)).intersectObject(root).length,
    )
  expect(hits()).toEqual([1, 1, 1])
  far.visible = false
  expect(hits()).toEqual([1, 0, 1])
})

it('merges meshes that lie on one another, in their order', () => {
  const [above, below] = [row([0]), row([5, 9])]
  below.position.x = 100
  const root = new Group().add(above, new Group().add(below).translateX(10))
  mergeMeshes(root, [below, above])
  expect(root.getObjectsByProperty('isMesh', true)).toEqual([below])
  const { index, attributes } = below.geometry
  expect([...(index?.array ?? [])].map((corner) => attributes.position.getX(corner))).toEqual(
    [115, 119, 0].flatMap((x) => [x, x + 1, x]),
  )
})

it('draws neighbours in one piece', () => {
  const mesh = inBlocks(row([20, 110, 250, 5000, 310, 420]))
  const camera = new PerspectiveCamera(60, 1, 1, 1000)
  camera.position.set(250, 0, 500)
  camera.updateMatrixWorld()
  mesh.onBeforeRender({} as WebGLRenderer, {} as Scene, camera)
  expect([...mesh._multiDrawCounts.slice(0, mesh._multiDrawCount)]).toEqual([9, 6])
})

it('is hit by rays like any other mesh', () => {
  const mesh = inBlocks(row([950, 20, 510, 30]))
  mesh.position.x = 1000
  mesh.updateMatrixWorld()
  const hit = (x: number) =>
    new Raycaster(new Vector3(x, 0.2, 9), new Vector3(0, 0, -1)).intersectObject(mesh).map(({ point }) => point.x)
  expect([hit(1510.3), hit(1030.3), hit(1040.3), hit(510.3)]).toEqual([[1510.3], [1030.3], [], []])
})

it('reads normals from interleaved vertices', () => {
  const mesh = row([0])
  const vertices = new InterleavedBuffer(new Float32Array([0, 0, 0, 1, 0, 7, 7, 0, 1, 0, 7, 7, 0, 0, -1]), 5)
  mesh.geometry.setAttribute('normal', new InterleavedBufferAttribute(vertices, 3, 2))
  inBlocks(mesh)
  const { normal } = mesh.geometry.attributes
  const read = [0, 1, 2].map((i) => [normal.getX(i), normal.getY(i), normal.getZ(i)])
  expect(read).toEqual([
    [0, 1, 0],
    [0, 1, 0],
    [0, 0, -1],
  ])
})
