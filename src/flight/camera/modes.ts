import { MathUtils } from 'three'
import type { CameraState } from './CameraState'

const { lerp } = MathUtils

type Modes = Pick<
  CameraState,
  'config' | 'isSlowingDown' | 'slowDownIntensity' | 'isIntroZooming' | 'introZoomIntensity'
>

/** Fades the views of braking and of the briefing in and out. */
export function easeModes(view: Modes, dt: number): void {
  const { slowDownEffect, introZoom } = view.config
  const slow = view.isSlowingDown ? 1 : 0
  view.slowDownIntensity = lerp(view.slowDownIntensity, slow, dt * slowDownEffect.transitionSpeed)
  const intro = view.isIntroZooming ? 1 : 0
  view.introZoomIntensity = introZoom.enabled ? lerp(view.introZoomIntensity, intro, dt * introZoom.transitionSpeed) : 0
}
