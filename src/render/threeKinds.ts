import type { Material, Mesh, Object3D, ShaderMaterial } from 'three'

// A page may hold two copies of three.js, each with classes of its own: so things are asked what they are.

export const isMesh = (object: Object3D): object is Mesh => 'isMesh' in object

export const isShaderMaterial = (material: Material | Material[]): material is ShaderMaterial =>
  'isShaderMaterial' in material
