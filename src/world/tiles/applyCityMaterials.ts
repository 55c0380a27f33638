import type { Material, Mesh, Object3D, ShaderMaterial } from 'three'
import { cityManager } from '@/core/CityManager'
import { SHADOW_LAYER } from '@/core/renderLayers'
import { isMesh } from '@/core/threeKinds'
import type { Heightmap } from '@/render/city/surface'
import type { City } from '../City'
import { applyBuildingSeed, applyRoadDepthBias, generateSimpleUVs, ownCopy } from '../presentation/meshLook'
import { freeMaterial, materialsOf } from './freeTile'

/** Kind of surface of a mesh, stored in `mesh.userData.cityMaterialType`. Walls and fog use it. */
export type CityMaterialType = 'building' | 'road' | 'water' | 'grass' | 'tree'

type MaterialSource = Pick<City, 'shaderManager' | 'currentCity' | 'landmarks'>

/** Replaces the materials that a tile's meshes have in the file by the materials of the city. */
export function applyCityMaterials(
  root: Object3D,
  city: MaterialSource,
  heightmap: Heightmap | null,
  sectionKey: string | null,
): void {
  const { shaderManager: shaders, currentCity } = city
  if (!shaders) return
  root.updateWorldMatrix(true, true) // seeds depend on world positions
  const replaced = new Set<Material>()
  root.traverse((mesh) => {
    if (!isMesh(mesh) || mesh.userData.keepOriginalMaterial) return
    const before = materialsOf(mesh)
    const materialName = Array.isArray(mesh.material) ? '' : mesh.material.name.toLowerCase()
    const meshName = mesh.name.toLowerCase()
    const shared = shaders.getShaderForMaterial(
      materialName,
      meshName,
      currentCity,
      heightmap,
      sectionKey,
      materialName.includes('water_protected') && isOpenWater(mesh),
    )
    const kind = shaders.isTreeElement(meshName, materialName) ? 'tree' : surfaceOf(materialName, meshName)
    const material = kind === 'building' ? buildingMaterial(mesh, shared, city) : shared
    if (kind === 'road') applyRoadDepthBias(mesh, material)
    if (kind === 'water') mesh.userData.isWater = true
    if (!mesh.geometry.hasAttribute('uv')) generateSimpleUVs(mesh.geometry)
    mesh.userData.cityMaterialType = kind
    mesh.userData.isBuildingMesh = kind === 'building'
    if (kind === 'building') mesh.layers.enable(SHADOW_LAYER)
    mesh.material = material
    for (const old of before) if (old !== material) replaced.add(old)
  })
  for (const material of replaced) freeMaterial(material)
}

function surfaceOf(materialName: string, meshName: string): CityMaterialType {
  if (materialName.includes('water_protected')) return 'water'
  if (materialName.includes('grass_protected')) return 'grass'
  return materialName.includes('road_protected') || meshName.includes('road') ? 'road' : 'building'
}

/**
 * The material of a building. Landmarks, and buildings without a seed in their vertices, get a copy of the shared one.
 */
function buildingMaterial(mesh: Mesh, shared: ShaderMaterial, { landmarks }: MaterialSource): ShaderMaterial {
  if (landmarks.referenceOf(mesh)) return landmarks.createMaterial(mesh, shared)
  if (mesh.geometry.hasAttribute('uv1')) return shared
  const own = ownCopy(shared)
  applyBuildingSeed(mesh, own)
  return own
}

/** Whether water gets moving waves: only in some cities, and only on large areas. */
function isOpenWater({ geometry, scale }: Mesh): boolean {
  const { waves, waveMinArea = 4_000_000 } = cityManager.getWaterConfig()
  if (!waves) return false
  if (!geometry.boundingBox) geometry.computeBoundingBox()
  const { min, max } = geometry.boundingBox ?? { min: scale, max: scale }
  return (max.x - min.x) * scale.x * (max.z - min.z) * scale.z >= waveMinArea
}
