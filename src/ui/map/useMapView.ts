import { onMounted, onScopeDispose, reactive, type ShallowRef, shallowRef } from 'vue'
import { Belongings } from '@/core/Belongings'
import type { WorldConfig } from '@/state/worldConfig'
import { fitMapToView, keepInSight, MAX_ZOOM, type MapView, MIN_ZOOM } from './mapFrame'

const REST_MS = 120
const GLIDE_MS = 100
const RESIZE_MS = 200

type Element = Readonly<ShallowRef<HTMLElement | null>>

/**
 * Moves the map (`layer`) in its window (`surface`), by CSS transforms alone. When it has come to rest, `onRest` draws
 * what its new place needs.
 */
export function useMapView(surface: Element, layer: Element, world: WorldConfig, onRest: () => void) {
  const view: MapView = { zoomLevel: 0, panX: 0, panY: 0, viewW: 0, viewH: 0 }
  const limits = reactive({ isNearest: false, isFarthest: false })
  /** Number of movements. Computed values read it to be updated, because `view` is not reactive. */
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
    style.willChange = 'transform' // the browser then moves the layer without drawing it again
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

  /** Moves the map by a short transition, so that repeated steps look like one movement. */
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
