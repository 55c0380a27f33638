import { type Material, ShaderMaterial } from 'three'
import type { CityGrid } from '../CityGrid'

/** One step of everything in the city that moves by itself. It walks no scene graph. */
export function updateCityClock(city: CityGrid, dt: number): void {
  const { shaderManager, trees, camera, _swoopOffset } = city
  shaderManager?.updateShaderTime(dt, city.gridSections)
  const time = shaderManager?.time ?? 0
  if (trees) {
    setTime(trees.trunkMaterial, time)
    setTime(trees.canopyMaterial, time)
  }
  city.buoys?.setTime(time)
  city.landmarks?.setTime(time)
  city.roadTraffic?.update(dt, camera.position)
  city.chimneySmoke?.update(time)
  city.ambientParticles?.update(time, camera.position, city.scene.fog, _swoopOffset)
}

function setTime(material: Material, time: number): void {
  if (material instanceof ShaderMaterial && material.uniforms.time) material.uniforms.time.value = time
}
