/*
 * Shows one city as a three by three block of tiles that share a material, and keeps its ground,
 * trees and shader values in step with the parameters. `refresh` asks for the city that is wanted;
 * the load then fetches its files, adds the tiles, plants the trees and calls `refresh` again.
 * `shown`, `meshes` and the names of the tiles record what is already there, so that a repeated
 * load can fill gaps. Another city empties everything first.
 */
import { Group, type Mesh, type Object3D, ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import { isMesh } from '@/core/threeKinds'
import vertexShader from '@/menu/city/cityscape.vert.glsl?raw'
import { createCityUniforms, readCityParams } from '@/menu/city/cityUniforms'
import { dressBuilding } from '@/menu/city/dressBuilding'
import facade from '@/menu/city/facade.glsl?raw'
import type { Scenery } from '@/menu/scenery'
import { withModelLoader } from '@/render/models'
import type { CapsuleParams } from '../../params/capsuleParams'
import type { CityscapeCity } from '../../params/defaults/city'
import { BUILDING_LAYER, enableLayers } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import type { Poster } from '../Poster'
import { type Air, airGlsl, createAir } from '../scenery/air'
import { createGround } from '../scenery/createGround'
import { createGroves, readSpots } from '../scenery/createGroves'
import { CITYSCAPE_CENTER_TILES, type CityTile, tilesAround } from './centerTiles'
import { housesFile } from './cityFiles'
import cityscape from './cityscape.frag.glsl?raw'

/**
 * Creates nine tiles of a city in one material, with their ground and trees. They are loaded when a look first shows
 * them.
 */
export function createCity(params: CapsuleParams, _camera: unknown, { picture, resources }: Poster): Scenery {
  const disposables = new Belongings()
  const air = createAir()
  const uniforms = createUniforms(air)
  // GLSL needs functions declared above their use, so the shared pieces come before the city's own
  // shader.
  const fragmentShader = airGlsl + facade + cityscape
  const material = disposables.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader }))
  const ground = disposables.keep(createGround(params, air))
  const groves = disposables.keep(createGroves(params, air))
  const tiles = new Group()
  const object = new Group().add(tiles, ground.object, groves.object)
  let shown: CityscapeCity | undefined
  const meshes: Mesh[] = []

  function clear(): void {
    // `splice(0)` empties the list while handing over its meshes, so a second call finds nothing
    // left to dispose of.
    for (const { geometry } of meshes.splice(0)) geometry.dispose()
    tiles.clear()
    groves.clear()
    uniforms.heightMin.value = 0
    uniforms.heightMax.value = 1
  }
  disposables.onDispose(clear)

  /** Loads only the tiles that are missing: after an error it may have been a single file. */
  const houses = resources.add('cityscape', async (city: CityscapeCity, signal) => {
    // This runs before the first `await`, so the old city is gone as soon as another is requested.
    // The same city keeps its tiles.
    if (shown !== city) clear()
    shown = city
    const center = CITYSCAPE_CENTER_TILES[city]
    const places = tilesAround(center)
    // `addTile` names each tile after its key. If eight of nine were read, a retry asks for the
    // ninth model only, but reads all nine lists of trees again, since `plant` takes them
    // together.
    const absent = places.filter(({ key }) => !tiles.children.some(({ name }) => name === key))
    const [files, lists] = await Promise.all([
      withModelLoader((loader) =>
        Promise.allSettled(absent.map(({ key }) => loader.loadAsync(`./${housesFile(city, key)}`))),
      ),
      Promise.allSettled(places.map(readSpots)),
    ])
    // Another city may have been requested meanwhile; without this check, tiles of both would end
    // up in one group.
    if (signal.aborted) return

    // Results keep the order of `absent`, so index i pairs a file with its place even when others
    // failed.
    files.forEach((file, i) => {
      if (file.status === 'fulfilled') addTile(file.value.scene, absent[i])
    })
    const lowest = uniforms.heightMin.value
    ground.object.position.y = lowest
    // The ground spans the whole block: 3 * 1522 = 4566 metres for London.
    ground.object.scale.setScalar(3 * center.tileSize)
    groves.plant(
      lists.map((list) => (list.status === 'fulfilled' ? list.value : [])),
      places,
      lowest,
    )
    refresh()
    // Thrown last, so that whatever was read is already on show while the resource still counts as
    // missing and can be retried.
    for (const file of [...files, ...lists]) if (file.status === 'rejected') throw file.reason
  })

  function addTile(tile: Object3D, { key, x, z }: CityTile): void {
    tile.name = key
    tile.position.set(x, 0, z)
    tile.traverse((part) => {
      if (!isMesh(part)) return
      dressBuilding(part, material, uniforms)
      meshes.push(part)
    })
    enableLayers(tile, BUILDING_LAYER)
    // The handle is a single tile but the parent is the whole city, so dragging any tile moves
    // everything.
    makeDraggable(tile, 'cityscape', object)
    tiles.add(tile)
  }

  function refresh(): void {
    // Has to come before `visible` is set: a new city clears `meshes` during this call, which
    // hides the ground and trees until tiles arrive. When called from the load itself, it requests
    // the same city and starts nothing.
    houses.request(params.showCityscape && params.cityscapeCity)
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
  disposables.onDispose(() => {
    picture.glow.city = null
  })

  return { object, refresh, update: groves.update, dispose: () => disposables.dispose() }
}

/**
 * The spread is shallow: the uniform objects in `air` remain the very ones that the ground and the
 * groves were given.
 */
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
