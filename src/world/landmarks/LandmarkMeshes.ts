import { Box3, type Mesh, type Object3D, type ShaderMaterial } from 'three'
import { cityManager } from '@/core/CityManager'
import { isMesh } from '@/core/threeKinds'
import type { CityState } from '../CityState'
import { applyBuildingSeed, ownCopy } from '../presentation/meshLook'
import { LandmarkCatalogue } from './Catalogue'
import { LandmarkModels } from './LandmarkModels'
import { topBandCentroid } from './topBand'

/** The meshes of a tile's landmarks, by reference: "way/204068874". */
type LandmarksInTile = Map<string, Mesh[]>

/** From this height up a landmark's sign stands on its tip, metres. */
const TOWER = 80

/**
 * The landmarks that tiles bring: golden, and each shown once although neighbouring tiles repeat it. Some give way to a
 * model of their own.
 */
export class LandmarkMeshes {
  readonly models: LandmarkModels
  /** By tile, in the order in which they came. */
  readonly landmarkMeshes = new Map<string, LandmarksInTile>()
  readonly #catalogue = new LandmarkCatalogue(cityManager.getLandmarks())
  readonly #box = new Box3()

  constructor(readonly city: CityState) {
    this.models = new LandmarkModels(city)
  }

  /** "way/204068874"; null for a mesh that is no landmark. If its own name doesn't speak of one, its parent's counts. */
  referenceOf(mesh: Mesh): string | null {
    const name = [mesh.name, mesh.parent?.name ?? ''].find((text) => /landmark_/i.test(text))
    return name ? this.#catalogue.referenceOf(name) : null
  }

  /** The golden material of a landmark among buildings that wear `shared`. One without a look in its vertices has its own. */
  dress(mesh: Mesh, shared: ShaderMaterial): ShaderMaterial {
    const golden = this.city.shaderManager?.getLandmarkShader(shared) ?? shared
    if (mesh.geometry.hasAttribute('uv1')) return golden
    const material = ownCopy(golden)
    applyBuildingSeed(mesh, material)
    return material
  }

  /** The landmarks of a dressed tile join those of the others: each is shown once, or as a model that is fetched now. */
  settle(tile: Object3D, tileKey: string): void {
    const landmarks: LandmarksInTile = new Map()
    tile.traverse((mesh) => {
      if (!isMesh(mesh) || !mesh.userData.isBuildingMesh) return
      const reference = this.referenceOf(mesh)
      if (reference) landmarks.set(reference, [...(landmarks.get(reference) ?? []), mesh])
    })
    for (const [reference, meshes] of landmarks) {
      const isRepeated = [...this.landmarkMeshes.values()].some((inTile) => inTile.has(reference))
      if (!isRepeated) for (const mesh of meshes) this.#reportTop(mesh, reference)
    }
    this.landmarkMeshes.set(tileKey, landmarks)
    for (const [reference, [mesh]] of landmarks) {
      const replaced = this.models.replace(reference, mesh)
      this.#showOnce(reference)
      void replaced.then(() => this.#showOnce(reference)) // the model may be missing
    }
  }

  /** Copies in other tiles take over. */
  remove(tileKey: string): void {
    const gone = this.landmarkMeshes.get(tileKey)
    this.landmarkMeshes.delete(tileKey)
    for (const reference of gone?.keys() ?? []) this.#showOnce(reference)
  }

  setTime(time: number): void {
    this.models.setTime(time)
  }

  dispose(): void {
    this.landmarkMeshes.clear()
    this.models.dispose()
  }

  /** In the tile that came first, with all its meshes; nowhere if a model stands in for it. */
  #showOnce(reference: string): void {
    let isShown = this.models.replaces(reference)
    for (const inTile of this.landmarkMeshes.values()) {
      const meshes = inTile.get(reference)
      if (!meshes) continue
      for (const mesh of meshes) mesh.visible = !isShown
      isShown = true
    }
  }

  /** The landmark's sign wants to know. */
  #reportTop(mesh: Mesh, reference: string): void {
    const { streetLabels, _swoopOffset } = this.city
    const { min, max } = this.#box.setFromObject(mesh)
    if (!streetLabels || this.#box.isEmpty()) return
    const tip = max.y - min.y >= TOWER ? topBandCentroid(mesh, this.#box) : null
    streetLabels.setLandmarkMeshMetrics(reference, {
      topY: max.y - _swoopOffset,
      bottomY: min.y - _swoopOffset,
      ...(tip && { anchorX: tip.x, anchorZ: tip.z }),
    })
  }
}
