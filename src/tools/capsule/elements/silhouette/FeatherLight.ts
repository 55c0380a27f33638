/*
 * Adds an ambient light, a key light, a rim and a body tint to standard materials by changing
 * their shaders. Each material is patched once, before three.js compiles it, and receives the same
 * uniform holders. After that, copying the parameters into the holders is enough to change all of
 * them, without compiling again.
 */
import { Color, type MeshStandardMaterial, Vector3 } from 'three'
import type { CapsuleParams } from '../../params/capsuleParams'
import feathers from './feathers.frag.glsl?raw'

/**
 * Stands in both shaders, since a varying has to be declared with the same type in the vertex and
 * the fragment shader.
 */
const HEIGHT = 'varying float vLocalY;\n'
const DECLARATIONS = `${HEIGHT}
uniform vec3 uVtuberAmbientColor;
uniform float uVtuberAmbientIntensity;
uniform vec3 uVtuberKeyColor;
uniform float uVtuberKeyIntensity;
uniform vec3 uVtuberKeyDir;
uniform vec3 uRimColor;
uniform float uRimStrength;
uniform float uRimPower;
uniform float uRimAngle;
uniform bool uBodyTintEnabled;
uniform vec3 uBodyTintColor;
uniform float uBodyTintMinY;
uniform float uBodyTintMaxY;
uniform float uBodyTintBlend;
`

/** Lights that only the posed bird has, when it shows its feathers. All its materials share these uniforms. */
export class FeatherLight {
  /**
   * The holders must stay the same objects, because the shaders keep references to them. Only what
   * is inside `value` may change. The intensities are 0 until the first update.
   */
  readonly uniforms = {
    uVtuberAmbientColor: { value: new Color() },
    uVtuberAmbientIntensity: { value: 0 },
    uVtuberKeyColor: { value: new Color() },
    uVtuberKeyIntensity: { value: 0 },
    uVtuberKeyDir: { value: new Vector3() },
    uRimColor: { value: new Color() },
    uRimStrength: { value: 0 },
    uRimPower: { value: 1 },
    uRimAngle: { value: 0 },
    uBodyTintEnabled: { value: false },
    uBodyTintColor: { value: new Color() },
    uBodyTintMinY: { value: 0 },
    uBodyTintMaxY: { value: 0 },
    uBodyTintBlend: { value: 0 },
  }

  constructor(readonly params: CapsuleParams) {}

  shineOn(material: MeshStandardMaterial): void {
    // Has to be set before the material is first rendered, as three.js calls it only when it
    // builds the shader program.
    material.onBeforeCompile = (shader) => {
      Object.assign(shader.uniforms, this.uniforms)
      // The height is taken from the raw vertex position, before skinning and the model's
      // transformation, so it doesn't change with the bird's pose, place or scale.
      shader.vertexShader =
        HEIGHT +
        shader.vertexShader.replace('#include <begin_vertex>', '#include <begin_vertex>\nvLocalY = position.y;')
      // Dithering is the last step of the standard shader, so the feathers' code works on a colour
      // that is already lit, tone mapped and converted for output.
      shader.fragmentShader =
        DECLARATIONS +
        shader.fragmentShader.replace('#include <dithering_fragment>', `${feathers}\n#include <dithering_fragment>`)
    }
  }

  updatePigeonSilhouetteLights(): void {
    const { params, uniforms } = this
    uniforms.uVtuberAmbientColor.value.set(params.pigeonSilhouetteAmbientColor)
    uniforms.uVtuberAmbientIntensity.value = params.pigeonSilhouetteAmbientIntensity
    uniforms.uVtuberKeyColor.value.set(params.pigeonSilhouetteKeyColor)
    uniforms.uVtuberKeyIntensity.value = params.pigeonSilhouetteKeyIntensity
    // Only the direction counts, not the distance: (0, 3, 4) becomes (0, 0.6, 0.8).
    uniforms.uVtuberKeyDir.value
      .set(params.pigeonSilhouetteKeyX, params.pigeonSilhouetteKeyY, params.pigeonSilhouetteKeyZ)
      .normalize()
    uniforms.uRimColor.value.set(params.pigeonSilhouetteRimColor)
    uniforms.uRimStrength.value = params.pigeonSilhouetteRimStrength
    uniforms.uRimPower.value = params.pigeonSilhouetteRimPower
    uniforms.uRimAngle.value = params.pigeonSilhouetteRimAngle
    uniforms.uBodyTintEnabled.value = params.pigeonBodyTintEnabled
    uniforms.uBodyTintColor.value.set(params.pigeonBodyTintColor)
    uniforms.uBodyTintMinY.value = params.pigeonBodyTintMinY
    uniforms.uBodyTintMaxY.value = params.pigeonBodyTintMaxY
    uniforms.uBodyTintBlend.value = params.pigeonBodyTintBlend
  }
}
