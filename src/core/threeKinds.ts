import type { FogExp2, Material, Mesh, Object3D, Scene, ShaderMaterial, SkinnedMesh, Texture } from 'three'

// Type checks for objects of three.js. They read its `is…` flags, since a page may load two copies of three.js, and
// `instanceof` fails for objects of the other copy.

export const isMesh = (object: Object3D): object is Mesh => 'isMesh' in object

export const isSkinnedMesh = (object: Object3D): object is SkinnedMesh => 'isSkinnedMesh' in object

export const isShaderMaterial = (material: Material | Material[]): material is ShaderMaterial =>
  'isShaderMaterial' in material

export const isTexture = (value: unknown): value is Texture =>
  typeof value === 'object' && value !== null && 'isTexture' in value

export const isFogExp2 = (fog: Scene['fog']): fog is FogExp2 => fog !== null && 'isFogExp2' in fog
