import type { Object3D, Scene, WebGLRenderer } from 'three'
import type { AspectPreset } from '../params/aspectPresets'
import type { CapsulePicture } from '../picture/CapsulePicture'
import type { SkyBackdrop } from '../sky/SkyBackdrop'
import type { Resources } from './Resources'

/** The stage, as what stands on it knows it. */
export interface Poster {
  readonly scene: Scene
  readonly renderer: WebGLRenderer
  readonly sky: SkyBackdrop
  readonly picture: CapsulePicture
  readonly format: AspectPreset
  /** Here says who has to read or make something first. */
  readonly resources: Resources
  titleSigns: readonly Object3D[]
  pigeonSilhouette: readonly Object3D[]
}
