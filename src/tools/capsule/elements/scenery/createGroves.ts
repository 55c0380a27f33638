import { ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import { type Rgb, rgb } from '@/core/cities/values'
import { fileAddress } from '@/core/fileAddress'
import type { Scenery } from '@/menu/scenery'
import { screenColor } from '@/menu/sky/screenColor'
import { declareParameters } from '@/render/city/parameters'
import { type Uniforms, uniformsFrom } from '@/render/city/surface'
import canopyFragment from '@/render/city/trees/canopy.frag.glsl?raw'
import canopyVertex from '@/render/city/trees/canopy.vert.glsl?raw'
import trunkFragment from '@/render/city/trees/trunk.frag.glsl?raw'
import trunkVertex from '@/render/city/trees/trunk.vert.glsl?raw'
import { type Grove, readTreeFile, type TreeSpot, Trees } from '@/world/Trees'
import { createNoiseTexture } from '@/world/tiles/surfaceTextures'
import type { CapsuleParams } from '../../params/capsuleParams'
import type { CityTile } from '../city/centerTiles'
import { treesFile } from '../city/cityFiles'
import { type Air, airGlsl, skyLight } from './air'

const black = rgb(0, 0, 0)
const CANOPY = { baseColor: black, tipColor: black, treeVariation: 0.2, rimStrength: 0.45, translucency: 0.25 }
const TRUNK = { barkColor: black, barkHighlight: black }

export interface Groves extends Scenery {
  /** Plants the trees of all tiles. `spots` has a list for each tile, `ground` is the height on which they stand. */
  plant(spots: readonly (readonly TreeSpot[])[], tiles: readonly CityTile[], ground: number): void
  clear(): void
}

/** Reads where the trees of a tile stand. */
export const readSpots = ({ key }: CityTile): Promise<TreeSpot[]> => readTreeFile(fileAddress(treesFile(key)))

/** Creates the trees of the city: those of the game, in the colours of the poster. */
export function createGroves(params: CapsuleParams, air: Air): Groves {
  const disposables = new Belongings()
  const time = { value: 0 }
  const noiseTexture = { value: disposables.keep(createNoiseTexture('london')) }
  const createMaterial = (vertexShader: string, glsl: string, parameters: Record<string, number | Rgb>) => {
    const uniforms: Uniforms = { ...air, ...skyLight, ...uniformsFrom(parameters), time, noiseTexture }
    const fragmentShader = declareParameters(parameters, glsl) + glsl.replace('#include <city/air>', airGlsl)
    return new ShaderMaterial({ uniforms, vertexShader, fragmentShader })
  }
  const canopy = createMaterial(canopyVertex, canopyFragment, CANOPY)
  const trunk = createMaterial(trunkVertex, trunkFragment, TRUNK)
  const trees = disposables.keep(new Trees(trunk, canopy, 9))
  let groves: Grove[] = []

  return {
    object: trees.container,
    plant(spots, tiles, ground) {
      this.clear()
      groves = tiles.map((tile, i) => trees.plant(spots[i], tile, ground))
    },
    clear() {
      for (const grove of groves) trees.remove(grove)
      groves = []
    },
    refresh() {
      trees.container.visible = params.showProceduralTrees
      screenColor(canopy.uniforms.baseColor.value, params.treeCanopyBase)
      screenColor(canopy.uniforms.tipColor.value, params.treeCanopyTip)
      screenColor(trunk.uniforms.barkColor.value, params.treeTrunkColor)
      screenColor(trunk.uniforms.barkHighlight.value, params.treeTrunkHighlight)
    },
    update(seconds) {
      time.value = seconds * params.treeWindSpeed
    },
    dispose: () => disposables.dispose(),
  }
}
