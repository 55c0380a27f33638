/*
 * Turns mouse events on the stage's container into changes of its parameters. Pressing the button
 * on an element stores a drag with its mode, its handle and a copy of the parameters; each move
 * then computes new values from that copy, writes them and notifies the readers of just these
 * names. Without a drag, a move only sets the cursor. `#aim` has to run before the picker or the
 * plane is used, since both depend on its ray.
 */
import { Plane, Vector2, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import type { CapsuleStage } from '../CapsuleStage'
import type { CapsuleLook, CapsuleParams } from '../params/capsuleParams'
import { HANDLES, type Handle, move, resize, turn } from './handles'
import { type Hit, Picker } from './Picker'

type Stage = Pick<CapsuleStage, 'container' | 'scene' | 'camera' | 'params' | 'readers' | 'titleSigns'>
type Mode = 'move' | 'turn' | 'resize'

interface Drag {
  readonly mode: Mode
  readonly handle: Handle
  /** Where the mouse button went down, in pixels of the page. */
  readonly from: { readonly x: number; readonly y: number }
  /** The parameters when the drag began. */
  readonly start: CapsuleParams
  /** The point that was touched when the drag began. It moves within `plane`, so its z stays the same. */
  readonly point: Vector3
  readonly plane: Plane
}

/**
 * Lets the mouse move the elements of a picture, turn them with Shift and resize them with Ctrl or Cmd. It only writes
 * parameters, which the elements follow.
 */
export class MouseEditing {
  readonly #disposables = new Belongings()
  readonly #picker: Picker
  readonly #mouse = new Vector2()
  /**
   * Reused for each move, so its value only lasts until the next one.
   */
  readonly #place = new Vector3()
  #drag: Drag | undefined

  constructor(readonly stage: Stage) {
    this.#picker = new Picker(stage.scene)
    const { signal } = this.#disposables
    stage.container.addEventListener('mousedown', this.onMouseDown, { signal })
    stage.container.addEventListener('mousemove', this.onMouseMove, { signal })
    stage.container.addEventListener('mouseup', this.onMouseUp, { signal })
    // Leaving the container ends the drag, as a release outside it would not be heard here.
    stage.container.addEventListener('mouseleave', this.onMouseUp, { signal })
  }

  readonly onMouseDown = (event: MouseEvent): void => {
    this.#aim(event)
    const hit = this.#picker.pick()
    const handle = hit && this.#handleOf(hit)
    if (!handle) return
    const mode = modeOf(event)
    // The copy in `start` is needed because the drag overwrites the live parameters. Mode and
    // handle stay fixed too, so letting go of Shift halfway changes nothing.
    this.#drag = {
      mode,
      handle,
      from: { x: event.clientX, y: event.clientY },
      start: { ...this.stage.params },
      point: hit.point,
      plane: new Plane().setFromNormalAndCoplanarPoint(new Vector3(0, 0, 1), hit.point),
    }
    this.#setCursor(mode === 'move' ? 'grabbing' : cursorOf(mode, handle))
  }

  readonly onMouseMove = (event: MouseEvent): void => {
    this.#aim(event)
    if (this.#drag) {
      const changes = this.#changesOf(this.#drag, event)
      Object.assign(this.stage.params, changes)
      this.stage.readers.notify(...Object.keys(changes))
      return
    }
    const hit = this.#picker.pick()
    const handle = hit && this.#handleOf(hit)
    this.#setCursor(handle ? cursorOf(modeOf(event), handle) : 'default')
  }

  readonly onMouseUp = (): void => {
    this.#drag = undefined
    this.#setCursor('default')
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  #changesOf({ mode, handle, from, start, point, plane }: Drag, { clientX, clientY }: MouseEvent): CapsuleLook {
    const [right, down] = [clientX - from.x, clientY - from.y]
    if (mode === 'resize') return resize(handle, start, down)
    if (mode === 'turn') return turn(handle, start, right, down)
    // Null when the ray misses the plane; the empty changes then leave the element where it is.
    const place = this.#picker.raycaster.ray.intersectPlane(plane, this.#place)
    return place ? move(handle, start, place.sub(point)) : {}
  }

  #aim({ clientX, clientY }: MouseEvent): void {
    const { left, top, width, height } = this.stage.container.getBoundingClientRect()
    // Maps the container to -1 to 1 with y pointing up: in a container 800 pixels wide, 200 pixels
    // from its left edge give 0.25 * 2 - 1 = -0.5.
    this.#mouse.set(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2)
    this.#picker.raycaster.setFromCamera(this.#mouse, this.stage.camera)
    // A raycaster starts with layer 0 only and would miss what the camera shows on other layers.
    this.#picker.raycaster.layers.mask = this.stage.camera.layers.mask
  }

  #handleOf({ dragType, dragParent }: Hit): Handle {
    if (dragType !== 'sign') return HANDLES[dragType]
    return HANDLES[dragParent === this.stage.titleSigns[0] ? 'sign1' : 'sign2']
  }

  #setCursor(cursor: string): void {
    this.stage.container.style.cursor = cursor
  }
}

function modeOf({ ctrlKey, metaKey, shiftKey }: MouseEvent): Mode {
  // Ctrl or Cmd wins when Shift is held too.
  if (ctrlKey || metaKey) return 'resize'
  return shiftKey ? 'turn' : 'move'
}

function cursorOf(mode: Mode, { tilt }: Handle): string {
  if (mode === 'move') return 'grab'
  // A handle without `tilt` only turns sideways, and its cursor says so.
  return mode === 'resize' ? 'ns-resize' : tilt ? 'move' : 'ew-resize'
}
