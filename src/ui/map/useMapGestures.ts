import { onMounted, onScopeDispose, type ShallowRef } from 'vue'
import { Belongings } from '@/core/Belongings'
import { type MapView, type Point, zoomAbout } from './mapFrame'

const WHEEL_STEP = 0.1
/** Sideways and down together, px: who has moved less has clicked. */
const CLICK_REACH = 5

interface GestureUse {
  move: (change: (view: MapView) => void) => void
  /** At a point of the page. */
  onClick: (point: Point, target: Element) => void
  /** By a mouse. */
  onHover: (point: Point, target: Element) => void
  onLeave: () => void
}

const placeOf = ({ clientX: x, clientY: y }: MouseEvent): Point => ({ x, y })

/** Mouse and fingers on the map: one pushes it, two enlarge it, and so does the wheel. */
export function useMapGestures(
  surface: Readonly<ShallowRef<HTMLElement | null>>,
  { move, onClick, onHover, onLeave }: GestureUse,
) {
  /** By the pointers' numbers. The first two count. */
  const held = new Map<number, Point>()
  let start: Point = { x: 0, y: 0 }
  let wasPanning = false

  const onSurface = ({ x, y }: Point): Point => {
    const { left = 0, top = 0 } = surface.value?.getBoundingClientRect() ?? {}
    return { x: x - left, y: y - top }
  }

  /** How far two fingers are from one another, and what lies between them. */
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
    if (!event.buttons) return letGo(event) // the page has not heard of the release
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
    // A push may end beyond the map.
    addEventListener('pointermove', follow, { signal })
    addEventListener('pointerup', letGo, { signal })
    addEventListener('pointercancel', letGo, { signal })
  })
  onScopeDispose(() => listeners.dispose())

  return {
    onSurface,
    /** What is clicked next ends no push: a gamepad clicks without one. */
    forgetDrag() {
      wasPanning = false
    },
  }
}
