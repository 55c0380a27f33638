/*
 * Gives a bird model its colours and its feather effects by altering the materials it already has.
 * A skin is chosen by id, then the standard materials found in the model get its plain values at
 * once and a hook that patches their shaders when three.js compiles them. The shaders share the
 * uniform holders passed in as `feathers`, so writing a new `value` there reaches all of them
 * without another pass over the model.
 */
import { type Material, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from 'three'
import shimmer from './shimmer.glsl?raw'
import tail from './tail.glsl?raw'

export interface Skin {
  color: number
  roughness: number
  metalness: number
  emissive: number
  emissiveIntensity: number
  trailColor: number
  programKey: string // key of the compiled shader in three.js' cache: each skin has its own
  iriStrength: number
  iriPalette: Vector3[]
}

const pigeon: Skin = {
  color: 0x1a1a28,
  roughness: 0.3,
  metalness: 0,
  emissive: 0x0d0d18,
  emissiveIntensity: 0.1,
  trailColor: 0xffffff,
  programKey: 'player-iridescent',
  iriStrength: 0.12,
  iriPalette: [
    new Vector3(0.45, 0.05, 0.6), // purple
    new Vector3(0.55, 0.1, 0.4), // magenta
    new Vector3(0, 0.4, 0.45), // teal
    new Vector3(0.1, 0.6, 0.2), // green
    new Vector3(0.45, 0.4, 0.05), // gold
  ],
}

const swallowBlue: Skin = {
  color: 0x3f1bc9,
  roughness: 0.18,
  metalness: 0.2,
  emissive: 0x2a1480,
  emissiveIntensity: 0.48,
  trailColor: 0xe8ecff,
  programKey: 'player-swallow-blue',
  iriStrength: 0.52,
  iriPalette: [
    new Vector3(0.04, 0.08, 0.32), // deep blue
    new Vector3(0.08, 0.38, 0.88), // electric blue
    new Vector3(0.1, 0.65, 0.78), // cyan
    new Vector3(0.55, 0.78, 0.95), // sky white
    new Vector3(0.25, 0.1, 0.55), // violet
  ],
}

/**
 * Null and unknown ids fall back to the pigeon. The result is the shared record, not a copy, so a
 * change to it would affect other birds with that skin.
 */
export function skinOf(id: string | null): Skin {
  return id === 'swallowBlue' ? swallowBlue : pigeon
}

/** Uniforms that the shaders of all feathers share. A new value needs no new shader. */
export interface FeatherUniforms {
  tailSpeedFactor: { value: number } // width of the tail: 0 fanned out, 1 narrow
  iriTime: { value: number } // clock of the iridescence, s
  iriMix: { value: number } // strength of the iridescence: 0 none, 1 full
}

/**
 * May be called again to change the skin: the hook is replaced, not stacked. A material used by
 * two meshes is simply dressed twice with the same values.
 */
export function dressBird(model: Object3D, skin: Skin, feathers: FeatherUniforms): void {
  for (const material of materialsOf(model)) {
    if (isStandard(material)) dressMaterial(material, skin, feathers)
  }
}

/**
 * Tests the flag because the class is imported only as a type and doesn't exist at run time.
 * Physical materials carry the flag too.
 */
const isStandard = (material: Material): material is MeshStandardMaterial => 'isMeshStandardMaterial' in material

export function meshesOf(model: Object3D): Mesh[] {
  return model.getObjectsByProperty('isMesh', true) as Mesh[]
}

/**
 * A mesh holds one material or an array, which flatMap levels out. Shared materials appear once
 * per use.
 */
export function materialsOf(model: Object3D): Material[] {
  return meshesOf(model).flatMap(({ material }) => material)
}

function dressMaterial(material: MeshStandardMaterial, skin: Skin, feathers: FeatherUniforms): void {
  material.color.set(skin.color)
  material.roughness = skin.roughness
  material.metalness = skin.metalness
  material.emissive.set(skin.emissive)
  material.emissiveIntensity = skin.emissiveIntensity
  // By default three.js uses the hook's source text as key, which is the same for both skins.
  material.customProgramCacheKey = () => skin.programKey
  material.onBeforeCompile = (shader) => {
    const { iriStrength, iriPalette } = skin
    // Copies references to the holders in `feathers`, not their values; this is what keeps the
    // shaders in step.
    Object.assign(shader.uniforms, feathers, { iriStrength: { value: iriStrength }, iriPalette: { value: iriPalette } })
    // The chunk declares `transformed`, so the added lines must follow it. They run before
    // skinning: the tail is shaped in the rest pose, and featherPosition leaves out the movement
    // of the bones.
    shader.vertexShader = `${tail}\n${shader.vertexShader}`.replace(
      '#include <begin_vertex>',
      `#include <begin_vertex>
      transformed = shapeTail(transformed, 1.2, 0.7);
      featherPosition = (modelMatrix * vec4(transformed, 1.0)).xyz;`,
    )
    // Changes the base colour before lighting. `facing` is 1 for a surface seen head-on and 0 at
    // its edge, for example 0.5 at 60°; abs treats back faces alike.
    shader.fragmentShader = `${shimmer}\n${shader.fragmentShader}`.replace(
      '#include <color_fragment>',
      `#include <color_fragment>
      float facing = abs(dot(normalize(vNormal), normalize(vViewPosition)));
      diffuseColor.rgb = shimmer(diffuseColor.rgb, facing);`,
    )
  }
  // Without this a material that has already been drawn would keep its old shader.
  material.needsUpdate = true
}
