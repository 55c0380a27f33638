import type { Object3D, Scene, WebGLRenderer } from 'three'
import type { AspectPreset } from '../params/aspectPresets'
import type { CapsulePicture } from '../picture/CapsulePicture'
import type { SkyBackdrop } from '../sky/SkyBackdrop'
import type { Arrivals } from './Arrivals'

/** The stage, as what stands on it knows it. */
export interface Poster {
  readonly scene: Scene
  readonly renderer: WebGLRenderer
  readonly sky: SkyBackdrop
  readonly picture: CapsulePicture
  readonly format: AspectPreset
  /** Here says who has to read or make something first. */
  readonly arrivals: Arrivals
  titleSigns: readonly Object3D[]
  pigeonSilhouette: readonly Object3D[]
}
