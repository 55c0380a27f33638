import { BufferAttribute, BufferGeometry, Group, Mesh, MeshBasicMaterial } from 'three'
import type { CityPlan } from '../CityPlan'
import { tileFrame } from '../tiles/tileFrame'
import { buildRoofSign, buildRoofTrim, type FogSettings } from './roofSign'
import { type BuiltTile, buildTileMeshes, type TileMesh } from './tileMeshes'

/** Waits until there is time for the next step. `false` ends the work: nobody wants the tile any more. */
export type Turn = () => Promise<unknown>

/** Builds the tiles of a generated city as the scenes that files hold for other cities. */
export class ProceduralTileBuilder {
  constructor(
    readonly plan: CityPlan,
    readonly getFogSettings: (() => FogSettings | null) | null = null,
    /** Does the work elsewhere, or gives null. */
    readonly buildElsewhere: ((gx: number, gz: number) => Promise<BuiltTile | null>) | null = null,
  ) {}

  /**
   * The scene belongs to the caller, who gives its meshes their materials. If nobody does the work elsewhere,
   * it is done here, step by step.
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

  /** Null when nobody wants the tile any more. */
  async #buildHere(gx: number, gz: number, yieldFn: Turn | null): Promise<BuiltTile | null> {
    const work = buildTileMeshes(this.plan, gx, gz)
    let step = work.next()
    while (!step.done) {
      if (yieldFn && (await yieldFn()) === false) return null
      step = work.next()
    }
    return { meshes: step.value, signs: this.plan.dataCenterSigns }
  }

  /** The plan knows a tile's campuses once it has built them. */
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
