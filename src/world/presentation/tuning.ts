import type { ShaderMaterial } from 'three'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import { overrideMaterial } from '@/render/city/overrides'
import type { CityState } from '../CityState'

type Tuned = Pick<CityState, 'container' | 'ground' | 'gridSections' | 'shaderManager' | 'trees'>

/** A distance beyond everything that a camera sees. */
const NEVER = 99_999

/** Writes the values from the tuning console to all materials of the city. */
export function applyOverrides(city: Tuned): void {
  const overrides = city.shaderManager?.shaderOverrides
  if (overrides) for (const material of surfacesOf(city)) overrideMaterial(material, overrides)
}

/** Sets the distances between which surfaces fade into the fog. New materials start with the defaults again. */
export function setFarFade(city: Tuned, enabled: boolean, start: number, end: number): void {
  for (const { uniforms } of surfacesOf(city)) {
    if (!uniforms.farFadeStart) continue
    uniforms.farFadeStart.value = enabled ? start : NEVER
    uniforms.farFadeEnd.value = enabled ? end : NEVER
  }
}

/** All materials of the city, including cached ones that no tile uses at the moment. */
export function surfacesOf({ container, ground, gridSections, shaderManager, trees }: Tuned): Set<ShaderMaterial> {
  const found = new Set(shaderManager?.materialCache.values())
  for (const root of [container, ground?.mesh, ...[...gridSections.values()].map(({ terrain }) => terrain)]) {
    root?.traverse((mesh) => {
      if (isMesh(mesh))
        for (const material of [mesh.material].flat()) if (isShaderMaterial(material)) found.add(material)
    })
  }
  for (const material of trees ? [trees.trunkMaterial, trees.canopyMaterial] : []) {
    if (isShaderMaterial(material)) found.add(material)
  }
  return found
}
