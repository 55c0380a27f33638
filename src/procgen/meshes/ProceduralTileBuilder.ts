import { BufferAttribute, BufferGeometry, Group, Mesh, MeshBasicMaterial } from 'three'
import type { CityPlan } from '../CityPlan'
import { tileFrame } from '../tiles/tileFrame'
import { buildRoofSign, buildRoofTrim, type FogSettings } from './roofSign'
import { type BuiltTile, buildTileMeshes, type TileMesh } from './tileMeshes'

/**
 * Resolves when there is time for the next step of the work. `false` cancels the work, since the tile isn't wanted any
 * more.
 */
export type Turn = () => Promise<unknown>

/** Builds the tiles of a generated city as three.js scenes, like those that other cities load from files. */
export class ProceduralTileBuilder {
  constructor(
    readonly plan: CityPlan,
    readonly getFogSettings: (() => FogSettings | null) | null = null,
    /** Builds the meshes of a tile in a worker. Null when the worker can't. */
    readonly buildElsewhere: ((gx: number, gz: number) => Promise<BuiltTile | null>) | null = null,
  ) {}

  /**
   * Builds the scene of a tile: in a worker if there is one, otherwise here in steps. The caller owns the scene and
   * gives its meshes their materials.
   */
  async build(gx: number, gz: number, yieldFn: Turn | null = null): Promise<Group> {
    const scene = new Group()
    scene.name = `proc_tile_${gx}_${gz}`
    const tile = (await this.buildElsewhere?.(gx, gz)) ?? (await this.#buildHere(gx, gz, yieldFn))
    if (!tile) return scene
    scene.add(...tile.meshes.map(toMesh))
    await this.#addRoofSigns(scene, gx, gz, tile.signs)
    return scene
  }

  /** Builds the meshes of a tile in this thread. Null when the work was cancelled. */
  async #buildHere(gx: number, gz: number, yieldFn: Turn | null): Promise<BuiltTile | null> {
    const work = buildTileMeshes(this.plan, gx, gz)
    let step = work.next()
    while (!step.done) {
      if (yieldFn && (await yieldFn()) === false) return null
      step = work.next()
    }
    return { meshes: step.value, signs: this.plan.dataCenterSigns }
  }

  /** Adds the roof signs of the campuses on a tile. `signs` only holds campuses whose tiles have been built. */
  async #addRoofSigns(scene: Group, gx: number, gz: number, signs: BuiltTile['signs']): Promise<void> {
    const { tileSize } = this.plan
    const { cx, cz } = tileFrame(gx, gz, tileSize)
    for (const site of signs) {
      if (Math.floor(site.x / tileSize) !== gx || Math.floor(site.z / tileSize) !== gz) continue
      const onTile = { ...site, x: site.x - cx, z: site.z - cz }
      const fog = this.getFogSettings?.() ?? null
      for (const mesh of [await buildRoofSign(onTile, fog), buildRoofTrim(onTile, fog)]) if (mesh) scene.add(mesh)
    }
  }
}

function toMesh({ name, material, position, normal, uv, uv1, index }: TileMesh): Mesh {
  const geometry = new BufferGeometry()
  geometry.setAttribute('position', new BufferAttribute(position, 3))
  geometry.setAttribute('normal', new BufferAttribute(normal, 3))
  geometry.setAttribute('uv', new BufferAttribute(uv, 2))
  if (uv1) geometry.setAttribute('uv1', new BufferAttribute(uv1, 2))
  geometry.setIndex(new BufferAttribute(index, 1))
  const mesh = new Mesh(geometry, new MeshBasicMaterial({ name: material }))
  mesh.name = name
  return mesh
}
