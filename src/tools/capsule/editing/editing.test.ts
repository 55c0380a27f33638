/*
 * Plays mouse events on a container and checks what `MouseEditing` does to the parameters, the
 * cursor and the boxes. Nothing is rendered: `setUp` builds a plain scene, a camera and a fake
 * container, and each box copies its parameters when the readers are notified. The tests cover
 * moving, turning and resizing, and the search for elements under the mouse. `fire` and `toPixels`
 * both count pixels from the container's corner, so their values fit together.
 */
import { BoxGeometry, Group, Mesh, type Object3D, PerspectiveCamera, Scene, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { type DragType, makeDraggable } from '../elements/dragging'
import { createParams } from '../params/applyLook'
import type { CapsuleLook } from '../params/capsuleParams'
import { ParamReaders } from '../params/ParamReaders'
import { HANDLES } from './handles'
import { MouseEditing } from './MouseEditing'

/** A stage with boxes in place of the real elements. Each box follows its parameters. */
function setUp(width = 800, height = 600) {
  const params = Object.assign(createParams('Main', 'Noir'), { cityscapeRotation: 0.4, cityscapeScale: 2 })
  const scene = new Scene()
  const camera = new PerspectiveCamera(50, width / height)
  camera.position.set(0.8, 0.3, 9)
  camera.lookAt(0, 0, 0)
  camera.updateMatrixWorld()
  const container = Object.assign(new EventTarget(), {
    style: { cursor: '' },
    // The offset makes a test fail if page pixels are taken for pixels of the container.
    getBoundingClientRect: () => ({ left: 30, top: 70, width, height }),
  }) as unknown as HTMLElement
  const stage = { container, scene, camera, params, readers: new ParamReaders(params), titleSigns: [] as Object3D[] }
  new MouseEditing(stage)

  /** Adds a box whose middle is not its origin. */
  function add(type: DragType, place: CapsuleLook = {}): Group {
    const { x, y, turn, tilt, size } = HANDLES[type === 'sign' ? 'sign1' : type]
    Object.assign(params, { [x]: 0, [y]: 0, [turn]: 0 }, place)
    const thing = new Group().add(new Mesh(new BoxGeometry(2, 1, 1).translate(0.5, 0.2, -1)))
    makeDraggable(thing, type, thing)
    const view = stage.readers.add(() => {
      thing.position.set(view[x], view[y], 0)
      thing.rotation.set(tilt ? view[tilt] : 0, view[turn], 0)
      thing.scale.setScalar(size ? view[size] : 1)
      // Without a renderer nothing else updates the matrices that the picker's rays are tested
      // against.
      scene.updateMatrixWorld()
    })
    scene.add(thing)
    if (type === 'sign') stage.titleSigns.push(thing)
    stage.readers.notifyAll()
    return thing
  }

  const fire = (type: string, x: number, y: number, keys: Partial<MouseEvent> = {}) =>
    container.dispatchEvent(Object.assign(new Event(type), { clientX: 30 + x, clientY: 70 + y, ...keys }))
  const toPixels = (point: Vector3) => {
    const { x, y } = point.clone().project(camera)
    return [((x + 1) / 2) * width, ((1 - y) / 2) * height] as const
  }
  return { ...stage, add, fire, toPixels }
}

test.each<[DragType, number, number]>([
  ['tree', 320, 180],
  ['cityscape', 1280, 720],
  ['pole', 1601.5, 400.25],
])('a %s stays under the mouse in a preview of %f × %f', (type, width, height) => {
  const { add, fire, toPixels } = setUp(width, height)
  const thing = add(type, { treeScale: 0.7 })
  const corner = new Vector3(1.4, 0.6, -0.5) // a point on the front of the box
  const [x, y] = toPixels(thing.localToWorld(corner.clone()))
  fire('mousedown', x, y)
  // Distances from the place of the press, not from the last move. The [0, 0] checks that the box
  // returns after a far drag.
  for (const [right, down] of [
    [3, 1],
    [-0.2 * width, 0.3 * height],
    [0, 0],
    [0.25 * width, -0.4 * height],
  ]) {
    fire('mousemove', x + right, y + down)
    const [newX, newY] = toPixels(thing.localToWorld(corner.clone()))
    expect(Math.hypot(newX - x - right, newY - y - down)).toBeLessThan(1)
  }
})

const shift = { shiftKey: true }
const ctrl = { ctrlKey: true }
// Turning adds 0.01 radians a pixel, so 157 to the right gives 1.57. Resizing multiplies by 1 -
// 0.005 * down: the cityscape starts at 2, so -100 gives 2 * 1.5 = 3, while 300 would give a
// negative factor and is held at 0.01, hence 0.02. The tree has no tilt and the pole no size, so
// those parts of a drag change nothing.
test.each<[DragType, Partial<MouseEvent>, [number, number], string, CapsuleLook]>([
  ['tree', shift, [100, 50], 'ew-resize', { treeRotation: 1 }],
  ['pole2', shift, [-10, 50], 'ew-resize', { pole2RotY: -0.1 }],
  ['sign', shift, [157, 20], 'move', { sign1RotY: 1.57, sign1RotX: 0.2 }],
  ['cityscape', ctrl, [40, -100], 'ns-resize', { cityscapeScale: 3 }],
  ['cityscape', { metaKey: true }, [0, 300], 'ns-resize', { cityscapeScale: 0.02 }],
  ['tree', { ...ctrl, ...shift }, [90, 100], 'ns-resize', { treeScale: 0.5 }],
  ['pole', ctrl, [0, -100], 'ns-resize', {}],
])('a %s is dragged with %o', (type, keys, [right, down], cursor, changes) => {
  const { add, fire, toPixels, params, container } = setUp()
  const thing = add(type, { sign1RotX: 0, sign1Scale: 1, treeScale: 1 })
  const before = { ...params }
  const [x, y] = toPixels(thing.localToWorld(new Vector3(0.5, 0.2, -0.5)))
  fire('mousemove', x, y, keys)
  expect(container.style.cursor).toBe(cursor)
  fire('mousedown', x, y, keys)
  fire('mousemove', x + right, y + down, keys)
  for (const [name, value] of Object.entries(changes))
    expect(params).toHaveProperty(name, expect.closeTo(value as number))
  // With the expected names made equal on both sides, this proves that no other parameter has
  // changed.
  expect({ ...params, ...changes }).toEqual({ ...before, ...changes })

  fire('mouseleave', 0, 0)
  const after = { ...params }
  fire('mousemove', x, y)
  expect(params).toEqual(after)
})

test('the mouse finds elements that were added later, and visible ones before hidden ones', () => {
  const { add, fire, scene, container } = setUp()
  const search = vi.spyOn(scene, 'traverse')
  const over = () => {
    // With Shift the cursor tells the elements apart: `ew-resize` is the tree, which has no tilt,
    // and `move` the bird.
    fire('mousemove', 400, 290, shift)
    return container.style.cursor
  }
  expect(over()).toBe('default')
  const tree = add('tree')
  expect(over()).toBe('ew-resize')
  const bird = add('flyingPigeon', { flyingPigeonScale: 0.5 })
  expect(over()).toBe('move')
  bird.visible = false
  expect(over()).toBe('ew-resize')
  // Once for the empty scene and once after each added box; hiding the bird needs no new search.
  expect(search).toHaveBeenCalledTimes(3)
  tree.clear()
  // Only the hidden bird is left to find.
  expect(over()).toBe('move')
})
