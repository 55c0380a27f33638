import { BoxGeometry, type Color, Group, type Material, Mesh, Scene, Texture, Vector4 } from 'three'
import { afterEach, describe, expect, it } from 'vitest'
import { cityConfigs } from '@/core/cities'
import { materialKind } from './materialKind'
import { type Sections, ShaderManager } from './ShaderManager'

const shaders = () => new ShaderManager(new Scene(), new Texture(), new Texture(), new Texture())
const mesh = (material: Material) => new Mesh(new BoxGeometry(), material)
const sections = (...materials: Material[]): Sections =>
  new Map([['0,0', { container: new Group().add(...materials.map(mesh)) }]])

const hill = {
  texture: new Texture(),
  bounds: { min_x: -5, max_x: 5, min_z: -7, max_z: 7 },
  tileOffset: { x: 3 },
}
const SHADOWS = 'USE_BUILDING_GROUND_SHADOWS'

describe('the material of a mesh', () => {
  it.each([
    ['generic', 'proc_buildings', 'building'],
    ['generic', 'Baker Street', 'tree'], // the name contains "tree"
    ['WATER_PROTECTED', 'hedge', 'tree'],
    ['water_protected', 'river', 'water'],
    ['forest', 'ring road', 'grass'],
    ['', 'Ring Road', 'road'],
    ['road', 'lane', 'building'],
    [undefined, undefined, 'building'],
  ])('%s on %s is %s', (material, name, kind) => {
    expect(materialKind(material, name)).toBe(kind)
  })

  it('is shared by the whole city, or belongs to one section and is freed with it', () => {
    const manager = shaders()
    const { fog } = cityConfigs.paris.visuals
    const houses = manager.getShaderForMaterial('generic', 'a', 'paris', null, '1,2')
    expect(manager.getShaderForMaterial('generic', 'b', 'paris', null, '3,4')).toBe(houses)
    expect(manager.getShaderForMaterial('generic', 'a', 'tokyo')).not.toBe(houses)
    expect(houses.userData).toMatchObject({ isSharedCityShader: true, sharedShaderScopeKey: 'global' })

    fog.adaptiveGroundFog = { enabled: true }
    const own = ['generic', 'road_protected', 'grass_protected', 'water_protected'].map((name) =>
      manager.getShaderForMaterial(name, '', 'paris', null, '1,2'),
    )
    expect(own.map(({ userData }) => userData.sharedShaderScopeKey)).toEqual(['1,2', '1,2', '1,2', 'global'])
    let freed = 0
    for (const material of own) material.addEventListener('dispose', () => freed++)
    expect([manager.releaseScopedShaders('1,2'), manager.releaseScopedShaders('1,2'), freed]).toEqual([3, 0, 3])
  })

  it('uses the heightmap of the tile that requested it last', () => {
    const manager = shaders()
    const { uniforms, defines } = manager.getShaderForMaterial('road_protected', '', 'london', hill)
    expect(defines).toHaveProperty('USE_HEIGHTMAP')
    expect(uniforms.heightmapTexture.value).toBe(hill.texture)
    expect(uniforms.heightmapBounds.value).toEqual(new Vector4(-5, 5, -7, 7))
    expect(uniforms.tileOffset.value).toMatchObject({ x: 3, y: 0 })
  })

  it('has the colours of the city config, and the default for an incomplete one', () => {
    const { building } = cityConfigs.amsterdam.visuals
    Object.assign(building, { plasterTint: { r: 3, g: 1 } })
    const { uniforms } = shaders().createBuildingShader('amsterdam')
    expect(uniforms.stoneTint.value).toMatchObject(building.stoneTint ?? {})
    expect(uniforms.stoneTint.value).not.toBe(building.stoneTint)
    expect(uniforms.plasterTint.value).toMatchObject({ r: 1.01, g: 1, b: 0.98 })
  })
})

const { adaptiveGroundFog } = cityConfigs.paris.visuals.fog
const { plasterTint } = cityConfigs.amsterdam.visuals.building
afterEach(() => {
  cityConfigs.paris.visuals.fog.adaptiveGroundFog = adaptiveGroundFog
  cityConfigs.amsterdam.visuals.building.plasterTint = plasterTint
})

describe('all materials together', () => {
  it('lose and regain the shadows of buildings, including the ground of each tile', () => {
    const manager = shaders()
    const bounds = new Vector4()
    const map = new Texture()
    const before = [manager.createTerrainShader('nyc'), manager.getSharedShader('road', 'nyc', false)]
    const houses = manager.getSharedShader('building', 'nyc', false)
    manager.setShadowMap({ texture: map, bounds })
    manager.setGroundShadowsEnabled(false)
    const ground = [...before, manager.createTerrainShader('nyc')]
    expect(ground.some(({ defines }) => SHADOWS in defines)).toBe(false)
    manager.setGroundShadowsEnabled(true)
    for (const { defines, uniforms } of ground) {
      expect(defines).toHaveProperty(SHADOWS)
      expect(uniforms.buildingShadowMap.value).toBe(map)
      expect(uniforms.shadowMapBounds.value).toBe(bounds)
    }
    expect(houses.defines).not.toHaveProperty(SHADOWS)
  })

  it('share one clock, which new materials join after the cache is invalidated', () => {
    const manager = shaders()
    const road = manager.createRoadShader('nyc')
    const sea = manager.createWaterShader('nyc', null, { openWater: true })
    const city = sections(road, manager.createGrassShader('nyc'))
    manager.updateShaderTime(0.5, city)
    city.get('0,0')?.container.add(mesh(sea))
    manager.updateShaderTime(0.5, city)
    expect([road.uniforms.time.value, sea.uniforms.time.value]).toEqual([1, 0])
    manager.invalidateTimeCache()
    manager.updateShaderTime(0.5, city)
    expect([road.uniforms.time.value, sea.uniforms.time.value]).toEqual([1.5, 1.5])
  })

  it('get a random look if they are buildings', () => {
    const manager = shaders()
    const [houses, road] = [manager.createBuildingShader('nyc'), manager.createRoadShader('nyc')]
    const color: Color = houses.uniforms.baseColor.value
    const roadColor = road.uniforms.baseColor.value.clone()
    const look = manager.applyRandomizedBuildingSettings(sections(houses, road))
    for (const [name, value] of Object.entries(look)) expect(houses.uniforms[name].value).toEqual(value)
    expect(houses.uniforms.baseColor.value).toBe(color)
    expect(road.uniforms.baseColor.value).toEqual(roadColor)
  })
})
