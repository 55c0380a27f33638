import type { Object3D, Scene, WebGLRenderer } from 'three'
import type { AspectPreset } from '../params/aspectPresets'
import type { CapsulePicture } from '../picture/CapsulePicture'
import type { SkyBackdrop } from '../sky/SkyBackdrop'

/** The stage, as what stands on it knows it. */
export interface Poster {
  readonly scene: Scene
  readonly renderer: WebGLRenderer
  readonly sky: SkyBackdrop
  readonly picture: CapsulePicture
  readonly format: AspectPreset
  titleSigns: readonly Object3D[]
  pigeonSilhouette: readonly Object3D[]
}
