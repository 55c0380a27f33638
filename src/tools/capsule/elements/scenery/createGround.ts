import { Color, Mesh, PlaneGeometry, ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import vertexShader from '@/menu/city/cityscape.vert.glsl?raw'
import type { Scenery } from '@/menu/scenery'
import { screenColor } from '@/menu/sky/screenColor'
import type { CapsuleParams } from '../../params/capsuleParams'
import { type Air, airGlsl, skyLight } from './air'
import ground from './ground.frag.glsl?raw'

/** Creates the ground of the city, a square of one unit. */
export function createGround(params: CapsuleParams, air: Air): Scenery {
  const disposables = new Belongings()
  const uniforms = {
    ...air,
    ...skyLight,
    terrainColor1: { value: new Color() },
    terrainColor2: { value: new Color() },
    terrainColor3: { value: new Color() },
    terrainPatchStrength: { value: 0 },
    terrainDetailStrength: { value: 0 },
  }
  const material = new ShaderMaterial({
    uniforms,
    vertexShader,
    fragmentShader: airGlsl + ground,
    polygonOffset: true, // the floors of houses lie at the same height
    polygonOffsetFactor: 1,
    polygonOffsetUnits: 1,
  })
  const object = new Mesh(disposables.keep(new PlaneGeometry().rotateX(-Math.PI / 2)), disposables.keep(material))
  object.renderOrder = -2
  return {
    object,
    refresh() {
      object.visible = params.showTerrain
      // Colours are not converted, like those of the painted sky: in linear light streets would look like holes.
      for (const key of ['terrainColor1', 'terrainColor2', 'terrainColor3'] as const)
        screenColor(uniforms[key].value, params[key])
      for (const key of ['terrainPatchStrength', 'terrainDetailStrength'] as const) uniforms[key].value = params[key]
    },
    dispose: () => disposables.dispose(),
  }
}
