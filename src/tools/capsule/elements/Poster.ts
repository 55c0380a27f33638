import type { Object3D, Scene, WebGLRenderer } from 'three'
import type { AspectPreset } from '../params/aspectPresets'
import type { CapsulePicture } from '../picture/CapsulePicture'
import type { SkyBackdrop } from '../sky/SkyBackdrop'
import type { Resources } from './Resources'

/** The parts of the stage that its elements use. */
export interface Poster {
  readonly scene: Scene
  readonly renderer: WebGLRenderer
  readonly sky: SkyBackdrop
  readonly picture: CapsulePicture
  readonly format: AspectPreset
  /** Elements register here whatever they have to load or make before they can be shown. */
  readonly resources: Resources
  titleSigns: readonly Object3D[]
  pigeonSilhouette: readonly Object3D[]
}
