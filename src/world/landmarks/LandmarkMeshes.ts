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

/** From this height on a landmark's sign stands above its tip, in metres. */
const TOWER = 80

/**
 * The landmarks in the files of tiles. They are golden. A landmark that several tiles contain is shown only once, and
 * some landmarks are replaced by models.
 */
export class LandmarkMeshes {
  readonly models: LandmarkModels
  /** Landmarks by tile, in the order in which the tiles were loaded. */
  readonly landmarkMeshes = new Map<string, LandmarksInTile>()
  readonly #catalogue = new LandmarkCatalogue(cityManager.getLandmarks())
  readonly #box = new Box3()

  constructor(readonly city: CityState) {
    this.models = new LandmarkModels(city)
  }

  /**
   * Reference of the landmark that a mesh belongs to, such as "way/204068874", or null. It follows from the name of the
   * mesh or of its parent.
   */
  referenceOf(mesh: Mesh): string | null {
    const name = [mesh.name, mesh.parent?.name ?? ''].find((text) => /landmark_/i.test(text))
    return name ? this.#catalogue.referenceOf(name) : null
  }

  /**
   * The golden material of a landmark among buildings with the material `shared`. Meshes without a seed in their
   * vertices get a copy of their own.
   */
  createMaterial(mesh: Mesh, shared: ShaderMaterial): ShaderMaterial {
    const golden = this.city.shaderManager?.getLandmarkShader(shared) ?? shared
    if (mesh.geometry.hasAttribute('uv1')) return golden
    const material = ownCopy(golden)
    applyBuildingSeed(mesh, material)
    return material
  }

  /**
   * Adds the landmarks of a tile, which must have its materials already. Each landmark is shown only once, or replaced
   * by a model that is loaded now.
   */
  add(tile: Object3D, tileKey: string): void {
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

  /** Removes the landmarks of a tile. If another tile contains them too, they are shown there. */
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

  /**
   * Shows a landmark only in the tile that was loaded first, with all its meshes, or nowhere if a model replaces it.
   */
  #showOnce(reference: string): void {
    let isShown = this.models.replaces(reference)
    for (const inTile of this.landmarkMeshes.values()) {
      const meshes = inTile.get(reference)
      if (!meshes) continue
      for (const mesh of meshes) mesh.visible = !isShown
      isShown = true
    }
  }

  /** Reports the size of a landmark's mesh, on which the position of its sign depends. */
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
