import { onMounted, onScopeDispose, reactive, type ShallowRef, shallowRef } from 'vue'
import { Belongings } from '@/core/Belongings'
import type { WorldConfig } from '@/state/worldConfig'
import { fitMapToView, keepInSight, MAX_ZOOM, type MapView, MIN_ZOOM } from './mapFrame'

const REST_MS = 120
const GLIDE_MS = 100
const RESIZE_MS = 200

type Element = Readonly<ShallowRef<HTMLElement | null>>

/**
 * Moves the map (`layer`) behind its window (`surface`), by transforms alone. What must be drawn for its new place waits
 * for `onRest`.
 */
export function useMapView(surface: Element, layer: Element, world: WorldConfig, onRest: () => void) {
  const view: MapView = { zoomLevel: 0, panX: 0, panY: 0, viewW: 0, viewH: 0 }
  const limits = reactive({ isNearest: false, isFarthest: false })
  /** Rises with every movement: the view itself is not reactive. */
  const moves = shallowRef(0)
  let restTimer: ReturnType<typeof setTimeout> | undefined
  let glideTimer: ReturnType<typeof setTimeout> | undefined
  let resizeTimer: ReturnType<typeof setTimeout> | undefined

  function move(change: (view: MapView) => void) {
    if (!layer.value) return
    const zoomBefore = view.zoomLevel
    change(view)
    keepInSight(view, world)
    const { zoomLevel, panX, panY } = view
    const { style } = layer.value
    style.transform = `translate(${panX}px, ${panY}px) scale(${zoomLevel})`
    if (zoomLevel !== zoomBefore) style.setProperty('--zoom', String(zoomLevel))
    style.willChange = 'transform' // as long as it moves, what is on the screen is moved and not drawn
    limits.isNearest = zoomLevel >= MAX_ZOOM
    limits.isFarthest = zoomLevel <= MIN_ZOOM
    moves.value++
    rest(REST_MS)
  }

  function rest(ms = 0) {
    clearTimeout(restTimer)
    restTimer = setTimeout(() => {
      if (layer.value) layer.value.style.willChange = ''
      onRest()
    }, ms)
  }

  /** Steps that follow one another are seen as one movement. */
  function glide(change: (view: MapView) => void) {
    if (!layer.value) return
    const { style } = layer.value
    style.transition = `transform ${GLIDE_MS}ms cubic-bezier(0.4, 0, 0.2, 1)`
    clearTimeout(glideTimer)
    glideTimer = setTimeout(() => {
      style.transition = ''
    }, GLIDE_MS)
    move(change)
  }

  function measure() {
    view.viewW = surface.value?.clientWidth ?? 0
    view.viewH = surface.value?.clientHeight ?? 0
  }

  function fitToView() {
    measure()
    move((view) => fitMapToView(view, world))
    rest()
  }

  const listeners = new Belongings()
  onMounted(() => {
    fitToView()
    const refit = () => {
      measure()
      clearTimeout(resizeTimer)
      resizeTimer = setTimeout(fitToView, RESIZE_MS)
    }
    addEventListener('resize', refit, { signal: listeners.signal })
  })
  onScopeDispose(() => {
    listeners.dispose()
    for (const timer of [restTimer, glideTimer, resizeTimer]) clearTimeout(timer)
  })

  return { view, limits, moves, move, glide, rest }
}
