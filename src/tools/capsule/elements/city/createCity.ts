import { Group, type Mesh, ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import { isMesh } from '@/core/threeKinds'
import vertexShader from '@/menu/city/cityscape.vert.glsl?raw'
import { createCityUniforms, readCityParams } from '@/menu/city/cityUniforms'
import { dressBuilding } from '@/menu/city/dressBuilding'
import facade from '@/menu/city/facade.glsl?raw'
import { loadTiles } from '@/menu/models'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../../params/capsuleParams'
import type { CityscapeCity } from '../../params/defaults/city'
import { BUILDING_LAYER, enableLayers } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import type { Poster } from '../Poster'
import { type Air, airGlsl, createAir } from '../scenery/air'
import { createGround } from '../scenery/createGround'
import { createGroves } from '../scenery/createGroves'
import { CITYSCAPE_CENTER_TILES, tilesAround } from './centerTiles'
import { housesFile } from './cityFiles'
import cityscape from './cityscape.frag.glsl?raw'

/** Nine tiles of a city in one paint, on their ground and with their trees. They are read when a look first shows them. */
export function createCity(params: CapsuleParams, _camera: unknown, { picture }: Poster): Scenery {
  const mine = new Belongings()
  const air = createAir()
  const uniforms = createUniforms(air)
  const fragmentShader = airGlsl + facade + cityscape
  const material = mine.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader }))
  const ground = mine.keep(createGround(params, air))
  const groves = mine.keep(createGroves(params, air))
  const tiles = new Group()
  const object = new Group().add(tiles, ground.object, groves.object)
  let city: CityscapeCity | undefined
  let meshes: Mesh[] = []
  /** Counts up: only the last load may change anything. */
  let load = 0

  function clear(): void {
    load++
    for (const { geometry } of meshes) geometry.dispose()
    meshes = []
    tiles.clear()
    groves.clear()
  }
  mine.onDispose(clear)

  async function loadCityscape(): Promise<void> {
    clear()
    const thisLoad = load
    const { cityscapeCity } = params
    city = cityscapeCity
    const center = CITYSCAPE_CENTER_TILES[cityscapeCity]
    const places = tilesAround(center)
    const [scenes, lists] = await Promise.all([
      loadTiles((read) => Promise.allSettled(places.map(({ key }) => read(housesFile(cityscapeCity, key))))),
      groves.read(places),
    ])
    if (load !== thisLoad) return

    uniforms.heightMin.value = 0
    uniforms.heightMax.value = 1
    scenes.forEach((scene, i) => {
      if (scene.status === 'rejected') return
      const tile = scene.value
      tile.position.set(places[i].x, 0, places[i].z)
      tile.traverse((part) => {
        if (!isMesh(part)) return
        dressBuilding(part, material, uniforms)
        meshes.push(part)
      })
      enableLayers(tile, BUILDING_LAYER)
      makeDraggable(tile, 'cityscape', object)
      tiles.add(tile)
    })
    if (!meshes.length) console.warn('Failed to load cityscape:', scenes[0])
    const lowest = uniforms.heightMin.value
    ground.object.position.y = lowest
    ground.object.scale.setScalar(3 * center.tileSize)
    groves.plant(lists, places, lowest)
    refresh()
  }

  function refresh(): void {
    if (params.showCityscape && params.cityscapeCity !== city) void loadCityscape()
    object.visible = params.showCityscape && meshes.length > 0
    object.position.set(params.cityscapeX, params.cityscapeY, params.cityscapeZ)
    object.rotation.set(params.cityscapeRotationX, params.cityscapeRotation, params.cityscapeRotationZ)
    object.scale.setScalar(params.cityscapeScale)
    readCityParams(uniforms, params)
    uniforms.tipColor.value.set(params.cityscapeTipColor)
    uniforms.fogColor.value.set(params.fogColor)
    uniforms.fogEnabled.value = params.showFog
    ground.refresh?.()
    groves.refresh?.()
  }

  picture.glow.city = {
    glowOnly(isOn) {
      uniforms.bloomMode.value = isOn
    },
  }
  mine.onDispose(() => {
    picture.glow.city = null
  })

  return { object, refresh, update: groves.update, dispose: () => mine.dispose() }
}

const createUniforms = (air: Air) => ({
  ...createCityUniforms(),
  ...air,
  celShadingEnabled: { value: false },
  celShadingLevels: { value: 0 },
  celShadingSmooth: { value: 0 },
  celShadingSpecularCut: { value: 0 },
  cityscapeHue: { value: 0 },
  cityscapeSaturation: { value: 0 },
  cityscapeBrightness: { value: 0 },
  cityscapeContrast: { value: 0 },
  groundFogStrength: { value: 0 },
  groundFogHeight: { value: 0 },
  groundFogLevel: { value: 0 },
})
