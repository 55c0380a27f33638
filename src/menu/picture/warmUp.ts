import { type Camera, type Material, type Mesh, type Scene, type WebGLRenderer, WebGLRenderTarget } from 'three'
import { isMesh } from '@/core/threeKinds'
import type { Turn } from '../scenery'

/** Layer of the mesh that is drawn alone. */
const LAYER = 1

/**
 * Draws each material once out of sight, one after the other. So shaders and textures are on the graphics card before
 * the first picture, which would otherwise have to wait for all of them at once. Lights must shine on all layers.
 */
export async function warmUp(renderer: WebGLRenderer, scene: Scene, camera: Camera, turn: Turn): Promise<void> {
  const first = new Map<Material, Mesh>()
  scene.traverse((mesh) => {
    if (isMesh(mesh) && !first.has(mesh.material as Material)) first.set(mesh.material as Material, mesh)
  })
  const speck = new WebGLRenderTarget(1, 1)
  const isParallel = renderer.extensions.has('KHR_parallel_shader_compile')
  try {
    for (const mesh of first.values()) {
      await turn()
      if (isParallel) await renderer.compileAsync(mesh, camera, scene)
      mesh.layers.enable(LAYER)
      camera.layers.set(LAYER)
      renderer.setRenderTarget(speck)
      renderer.render(scene, camera)
      camera.layers.set(0)
      mesh.layers.disable(LAYER)
    }
  } finally {
    speck.dispose()
  }
}
