import type { PerspectiveCamera, Texture, WebGLRenderer } from 'three'
import { AREA_LABEL_LAYER } from '@/core/renderLayers'
import type { AreaLabelOverlay } from '@/render/post/PostProcessingManager'
import type { LabelMeshes } from './LabelMeshes'

/** Draws the names of areas over the finished picture, where they fade behind buildings. */
export class AreaOverlay implements AreaLabelOverlay {
  constructor(
    readonly renderer: WebGLRenderer,
    readonly camera: PerspectiveCamera,
    readonly names: Pick<LabelMeshes, 'areas' | 'areaUniforms'>,
  ) {}

  render(depth: Texture | null): void {
    const { renderer, camera, names } = this
    const { areas, areaUniforms } = names
    if (!areas.visible || !areas.layers.isEnabled(AREA_LABEL_LAYER)) return
    areaUniforms.tSceneDepth.value = depth
    areaUniforms.sceneDepthEnabled.value = Number(depth !== null)
    areaUniforms.cameraNear.value = camera.near
    areaUniforms.cameraFar.value = camera.far
    renderer.getDrawingBufferSize(areaUniforms.screenResolution.value)

    const { mask } = camera.layers
    const { autoClear } = renderer
    camera.layers.set(AREA_LABEL_LAYER)
    renderer.autoClear = false
    renderer.setRenderTarget(null)
    renderer.render(areas, camera)
    renderer.autoClear = autoClear
    camera.layers.mask = mask
  }
}
