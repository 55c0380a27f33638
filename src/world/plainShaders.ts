import { Color, type Material, MeshLambertMaterial, type Scene, type Texture } from 'three'
import { getCityConfig } from '@/core/cities'
import type { Rgb } from '@/core/cities/values'
import type { BuildingShadows } from './features'
import type { GridSection } from './gridSection'

type Kind = 'tree' | 'water' | 'grass' | 'road' | 'building'

/** One plain colour for each kind of surface, from the city's own record, shared by all tiles. */
export class PlainShaders {
  time = 0
  readonly #materials = new Map<string, Material>()

  constructor(_scene: Scene, _ao: Texture, _gradient: Texture, _noise: Texture, _heightmaps: null = null) {}

  getShaderForMaterial(
    materialName: string,
    meshName: string,
    city: string,
    _heightmap: null = null,
    _scope: string | null = null,
    _openWater = false,
  ): Material {
    const kind = this.#kindOf(materialName.toLowerCase(), meshName.toLowerCase())
    const key = `${kind}:${city}`
    const material = this.#materials.get(key) ?? this.#make(kind, city)
    this.#materials.set(key, material)
    return material
  }

  isTreeElement(meshName: string, materialName: string): boolean {
    return (
      /tree|plant|foliage|hedge|bush|shrub/i.test(meshName) ||
      /tree|foliage|plant|leaf|bark|hedge|bush/i.test(materialName)
    )
  }

  createTerrainShader(city: string): Material {
    return lambert(getCityConfig(city).visuals.terrain.neutralGreen)
  }

  createTreeShader(city: string): Material {
    return lambert(getCityConfig(city).visuals.tree.tipColor)
  }

  createTrunkShader(city: string): Material {
    return lambert(getCityConfig(city).visuals.tree.barkColor)
  }

  getCityFogSettings(city: string): { color: Color; density: number } {
    const { lighting, fog } = getCityConfig(city).visuals
    return { color: toColor(lighting.fogColor), density: fog.density }
  }

  updateShaderTime(dt: number, _sections: ReadonlyMap<string, GridSection>): void {
    this.time += dt
  }

  setShadowMap(_shadows: BuildingShadows): void {}
  invalidateTimeCache(): void {}
  logCityInfo(_city: string): void {}
  releaseScopedShaders(_scope: string): number {
    return 0
  }

  dispose(): void {
    for (const material of this.#materials.values()) material.dispose()
    this.#materials.clear()
  }

  #kindOf(material: string, mesh: string): Kind {
    if (this.isTreeElement(mesh, material)) return 'tree'
    if (material.includes('water_protected')) return 'water'
    if (/grass|forest|vegetation/.test(material)) return 'grass'
    return material.includes('road_protected') || mesh.includes('road') ? 'road' : 'building'
  }

  #make(kind: Kind, city: string): Material {
    const { building, road, water, grass, tree } = getCityConfig(city).visuals
    const colors = {
      building: building.tipColor,
      road: road.baseColor,
      water: water.color,
      grass: grass.color,
      tree: tree.tipColor,
    }
    const material = lambert(colors[kind])
    material.userData.isSharedCityShader = true
    return material
  }
}

const toColor = ({ r, g, b }: Rgb) => new Color(r, g, b)
const lambert = (color: Rgb) => new MeshLambertMaterial({ color: toColor(color) })
