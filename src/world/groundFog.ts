import { type Material, MathUtils, type Object3D } from 'three'
import type { AdaptiveGroundFog } from '@/core/cities/types'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import type { GroundFogProfile, TileSection } from './tileSection'
import { materialsOf } from './tiles/freeTile'

/**
 * The ground fog of a tile, which depends on how tall its buildings are. `heights`: heights of the buildings in metres.
 */
export function groundFogFor(heights: readonly number[], look: AdaptiveGroundFog): GroundFogProfile {
  const { minBuildingHeight = 0, topHeightsSample = 6, minProfileHeight = 24, maxProfileHeight = 160 } = look
  const tallest = heights
    .filter((height) => Number.isFinite(height) && height >= minBuildingHeight)
    .sort((a, b) => b - a)
    .slice(0, Math.max(1, topHeightsSample))
  const representativeHeight = tallest.reduce((sum, height) => sum + height, 0) / (tallest.length || 1)
  const blend = MathUtils.smoothstep(
    representativeHeight,
    minProfileHeight,
    Math.max(minProfileHeight + 1, maxProfileHeight),
  )
  const between = (key: 'groundFogStrength' | 'groundFogHeight' | 'groundLevel', absent: number) =>
    MathUtils.lerp(look.lowRise?.[key] ?? absent, look.highRise?.[key] ?? absent, blend)
  return {
    representativeHeight,
    blend,
    strength: between('groundFogStrength', 0),
    height: between('groundFogHeight', 30),
    level: between('groundLevel', -150),
  }
}

const FOGGY_KINDS = new Set(['building', 'road', 'grass'])

/**
 * Writes the ground fog of a section to the materials of its ground and of the meshes in `root`. Only for sections with
 * materials of their own.
 */
export function applyGroundFog({ terrain, fogProfile }: TileSection, root: Object3D): void {
  if (!fogProfile) return
  if (terrain) for (const material of materialsOf(terrain)) writeFog(material, fogProfile)
  root.traverse((mesh) => {
    if (!isMesh(mesh) || !FOGGY_KINDS.has(mesh.userData.cityMaterialType)) return
    for (const material of materialsOf(mesh)) writeFog(material, fogProfile)
  })
}

function writeFog(material: Material, { strength, height, level }: GroundFogProfile): void {
  if (!isShaderMaterial(material) || !material.uniforms.groundFogStrength) return
  const { groundFogStrength, groundFogHeight, groundLevel } = material.uniforms
  groundFogStrength.value = strength
  if (groundFogHeight) groundFogHeight.value = height
  if (groundLevel) groundLevel.value = level
}
