import { Color, type Material, MathUtils, Vector3 } from 'three'
import type { CapsuleParams } from '../../params/capsuleParams'
import rim from './rim.frag.glsl?raw'

const DECLARATIONS = `
uniform vec3 rimColor;
uniform float rimIntensity;
uniform float rimPower;
uniform vec3 rimDir;
uniform float rimDirectional;
`

/** A light along the edges of birds or signs. All materials that have it share its uniforms. */
export class RimLight {
  readonly uniforms = {
    rimColor: { value: new Color() },
    rimIntensity: { value: 0 },
    rimPower: { value: 1 },
    rimDir: { value: new Vector3() },
    rimDirectional: { value: 0 },
  }

  constructor(
    readonly params: CapsuleParams,
    readonly intensity: 'rimLightIntensity' | 'rimLightSignIntensity',
  ) {
    this.updateRimLight()
  }

  shineOn(material: Material): void {
    material.onBeforeCompile = (shader) => {
      Object.assign(shader.uniforms, this.uniforms)
      shader.fragmentShader =
        DECLARATIONS +
        shader.fragmentShader.replace('#include <dithering_fragment>', `${rim}\n#include <dithering_fragment>`)
    }
  }

  updateRimLight(): void {
    const { params, uniforms } = this
    uniforms.rimColor.value.set(params.rimLightColor)
    uniforms.rimIntensity.value = params.rimLightEnabled ? params[this.intensity] : 0
    uniforms.rimPower.value = params.rimLightPower
    uniforms.rimDirectional.value = params.rimLightDirectional
    const angle = MathUtils.degToRad(params.rimLightAngle)
    const elevation = MathUtils.degToRad(params.rimLightElevation)
    const across = Math.cos(elevation)
    uniforms.rimDir.value.set(Math.cos(angle) * across, Math.sin(elevation), Math.sin(angle) * across)
  }
}
