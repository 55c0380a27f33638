import { Box3, type Material, type Mesh, ShaderMaterial } from 'three'
import { cityManager } from '@/core/CityManager'
import type { CityGrid } from '../CityGrid'
import type { TileLandmarks } from '../features'
import { applyBuildingSeed, ownCopy } from '../presentation/meshLook'
import { LandmarkCatalogue } from './Catalogue'
import { LandmarkModels } from './LandmarkModels'
import { topBandCentroid } from './topBand'

interface LandmarkMesh {
  mesh: Mesh
  /** "way/204068874" */
  reference: string
}

/** From this height up a landmark's sign stands on its tip, metres. */
const TOWER = 80

/**
 * The landmarks that tiles bring: golden, and each shown once although neighbouring tiles repeat it. Some give way to a
 * model of their own.
 */
export class LandmarkMeshes implements TileLandmarks {
  readonly models: LandmarkModels
  /** By tile. */
  readonly landmarkMeshes = new Map<string, LandmarkMesh[]>()
  readonly #catalogue = new LandmarkCatalogue(cityManager.getLandmarks())
  readonly #box = new Box3()

  constructor(readonly city: CityGrid) {
    this.models = new LandmarkModels(city)
  }

  isCurated(name: string): boolean {
    return this.#catalogue.referenceOf(name) !== null
  }

  dress(mesh: Mesh, shared: Material, name: string, tileKey: string): Material {
    const material = ownCopy(shared)
    material.polygonOffset = true
    material.polygonOffsetFactor = material.polygonOffsetUnits = -1
    if (material instanceof ShaderMaterial && material.uniforms.landmarkBoost) material.uniforms.landmarkBoost.value = 1
    applyBuildingSeed(mesh, material)

    const reference = this.#catalogue.referenceOf(name)
    if (!reference) return material
    mesh.visible = !this.#copiesOf(reference, tileKey).length
    if (mesh.visible) this.#reportTop(mesh, reference)
    const inTile = this.landmarkMeshes.get(tileKey) ?? []
    this.landmarkMeshes.set(tileKey, inTile)
    inTile.push({ mesh, reference })
    this.models.replace(reference, mesh)
    return material
  }

  /** Copies in other tiles take over. */
  remove(tileKey: string): void {
    const gone = this.landmarkMeshes.get(tileKey) ?? []
    this.landmarkMeshes.delete(tileKey)
    for (const { reference } of gone) {
      const copies = this.#copiesOf(reference, tileKey)
      if (this.models.replaces(reference) || copies.some(({ visible }) => visible)) continue
      for (const copy of copies.slice(0, 1)) copy.visible = true
    }
  }

  setTime(time: number): void {
    this.models.setTime(time)
  }

  dispose(): void {
    this.landmarkMeshes.clear()
    this.models.dispose()
  }

  #copiesOf(reference: string, exceptIn: string): Mesh[] {
    const others = [...this.landmarkMeshes].filter(([tileKey]) => tileKey !== exceptIn).flatMap(([, inTile]) => inTile)
    return others.filter((landmark) => landmark.reference === reference).map(({ mesh }) => mesh)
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
