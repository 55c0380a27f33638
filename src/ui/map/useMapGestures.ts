import { onMounted, onScopeDispose, type ShallowRef } from 'vue'
import { Belongings } from '@/core/Belongings'
import { type MapView, type Point, zoomAbout } from './mapFrame'

const WHEEL_STEP = 0.1
/** Pixels, sideways plus down, that the pointer may move between the press and the release of a click. */
const CLICK_REACH = 5

interface GestureUse {
  move: (change: (view: MapView) => void) => void
  /** Called with the point of the page that was clicked. */
  onClick: (point: Point, target: Element) => void
  /** Called when a mouse moves over the map, with a point of the page. */
  onHover: (point: Point, target: Element) => void
  onLeave: () => void
}

const placeOf = ({ clientX: x, clientY: y }: MouseEvent): Point => ({ x, y })

/** Lets the player drag the map, and zoom it with two fingers or the wheel. */
export function useMapGestures(
  surface: Readonly<ShallowRef<HTMLElement | null>>,
  { move, onClick, onHover, onLeave }: GestureUse,
) {
  /** Positions of the pressed pointers by their ids. The first two count. */
  const held = new Map<number, Point>()
  let start: Point = { x: 0, y: 0 }
  let wasPanning = false

  const onSurface = ({ x, y }: Point): Point => {
    const { left = 0, top = 0 } = surface.value?.getBoundingClientRect() ?? {}
    return { x: x - left, y: y - top }
  }

  /** Distance between two fingers, and the point in the middle between them. */
  function span() {
    const [a, b] = held.values()
    return { length: Math.hypot(a.x - b.x, a.y - b.y), middle: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 } }
  }

  function grab(event: PointerEvent) {
    if (!held.size) {
      start = placeOf(event)
      wasPanning = false
    }
    held.set(event.pointerId, placeOf(event))
  }

  function follow(event: PointerEvent) {
    const from = held.get(event.pointerId)
    if (!from) return
    if (!event.buttons) return letGo(event) // the release was outside the page
    const to = placeOf(event)
    if (held.size === 1) {
      if (Math.abs(to.x - start.x) + Math.abs(to.y - start.y) > CLICK_REACH) wasPanning = true
      move((view) => {
        view.panX += to.x - from.x
        view.panY += to.y - from.y
      })
      held.set(event.pointerId, to)
    } else {
      const before = span().length
      held.set(event.pointerId, to)
      const { length, middle } = span()
      wasPanning = true
      if (before) move((view) => zoomAbout(view, (view.zoomLevel * length) / before, onSurface(middle)))
    }
  }

  const letGo = ({ pointerId }: PointerEvent) => void held.delete(pointerId)

  function turnWheel(event: WheelEvent) {
    event.preventDefault()
    const step = -WHEEL_STEP * Math.sign(event.deltaY)
    move((view) => zoomAbout(view, view.zoomLevel + step, onSurface(placeOf(event))))
  }

  const listeners = new Belongings()
  onMounted(() => {
    const { signal } = listeners
    const element = surface.value
    element?.addEventListener('pointerdown', grab, { signal })
    element?.addEventListener('wheel', turnWheel, { signal, passive: false })
    element?.addEventListener('click', (event) => !wasPanning && onClick(placeOf(event), event.target as Element), {
      signal,
    })
    element?.addEventListener(
      'pointermove',
      (event) => event.pointerType === 'mouse' && onHover(placeOf(event), event.target as Element),
      { signal },
    )
    element?.addEventListener('pointerleave', onLeave, { signal })
    // A drag may end outside the map.
    addEventListener('pointermove', follow, { signal })
    addEventListener('pointerup', letGo, { signal })
    addEventListener('pointercancel', letGo, { signal })
  })
  onScopeDispose(() => listeners.dispose())

  return {
    onSurface,
    /**
     * Makes sure that the next click counts, even after a drag. Gamepads need it, since their clicks begin without a
     * press.
     */
    forgetDrag() {
      wasPanning = false
    },
  }
}
