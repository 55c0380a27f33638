import type { Object3D } from 'three'

/** A piece of the title scene. */
export interface Scenery {
  readonly object: Object3D
  /** Every frame. Seconds: since the scene began, and since the last frame. */
  update?(time: number, dt: number): void
  /** The parameters have changed. */
  refresh?(): void
  dispose(): void
}

/** Lets the page draw and answer between two pieces of work. Throws when nobody waits for the scene any more. */
export type Turn = () => Promise<void>
