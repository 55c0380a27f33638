import { type Material, Vector3 } from 'three'
import { isShaderMaterial } from '@/core/threeKinds'
import type { CityState } from '../CityState'
import type { Step } from '../tenants/Tenants'

const step: Step = { dt: 0, time: 0, camera: new Vector3(), bird: new Vector3() }

/** Advances everything in the city that moves by itself by one frame. It doesn't traverse the scene graph. */
export function updateCityClock(city: CityState, dt: number, bird: Vector3): void {
  const { shaderManager, trees, camera } = city
  shaderManager?.updateShaderTime(dt, city.gridSections)
  const time = shaderManager?.time ?? 0
  if (trees) {
    setTime(trees.trunkMaterial, time)
    setTime(trees.canopyMaterial, time)
  }
  step.dt = dt
  step.time = time
  step.camera = camera.position
  step.bird = bird
  city.tenants.tick(step)
}

function setTime(material: Material, time: number): void {
  if (isShaderMaterial(material) && material.uniforms.time) material.uniforms.time.value = time
}
