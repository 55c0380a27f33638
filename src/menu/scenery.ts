import type { Object3D } from 'three'

/** A piece of the title scene. */
export interface Scenery {
  readonly object: Object3D
  /** Called every frame. `time` and `dt`: seconds since the scene began and since the previous frame. */
  update?(time: number, dt: number): void
  /** Called when the parameters have changed. */
  refresh?(): void
  dispose(): void
}

/** Lets the page draw and respond between two pieces of work. Rejects when the scene has been disposed of meanwhile. */
export type Turn = () => Promise<void>
