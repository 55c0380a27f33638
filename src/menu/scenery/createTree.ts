/*
 * Replaces the materials of a loaded model with shader materials that sway and darken it, and
 * takes over its geometries and textures, so the model can't be used after `dispose`. `refresh`
 * copies the parameters into uniforms, while `update` only advances the time.
 */
import { DoubleSide, type MeshStandardMaterial, type Object3D, ShaderMaterial, type Texture } from 'three'
import { Belongings } from '@/core/Belongings'
import { isMesh } from '@/core/threeKinds'
import type { MenuParams } from '../params'
import type { Scenery } from '../scenery'
import fragmentShader from './tree.frag.glsl?raw'
import vertexShader from './tree.vert.glsl?raw'

/** Makes an almost black tree in front of the sky, whose crown sways in the wind. */
export function createTree(model: Object3D, params: MenuParams): Scenery {
  const disposables = new Belongings()
  // Every material holds these same objects, so one write to a `value` here reaches all meshes of
  // the tree.
  const shared = {
    time: { value: 0 },
    windSpeed: { value: 0 },
    windStrength: { value: 0 },
    brightness: { value: 0 },
  }
  model.traverse((mesh) => {
    if (!isMesh(mesh)) return
    // The texture must be read before the mesh loses its old material below.
    const { map } = mesh.material as MeshStandardMaterial
    const uniforms = { ...shared, map: { value: map as Texture | null }, hasMap: { value: map !== null } }
    mesh.material = disposables.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader, side: DoubleSide }))
    disposables.keep(mesh.geometry)
    if (map) disposables.keep(map)
  })

  function refresh(): void {
    model.position.set(params.treeX, params.treeY, params.treeZ)
    model.rotation.y = params.treeRotation
    model.scale.setScalar(params.treeScale)
    shared.windSpeed.value = params.treeWindSpeed
    shared.windStrength.value = params.treeWindStrength
    shared.brightness.value = params.treeBrightness
  }
  // Without this first call, brightness and wind would stay at 0 until the parameters change.
  refresh()

  return {
    object: model,
    update(time) {
      shared.time.value = time
    },
    refresh,
    dispose: () => disposables.dispose(),
  }
}
