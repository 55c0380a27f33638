import { Color, Group, Scene, type WebGLRenderer } from 'three'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { BuildingShadowMap } from './BuildingShadowMap'

const page = Object.assign(new EventTarget(), { hidden: false })
const section = (loaded: boolean) => ({ loaded, container: new Group() })

/** A renderer that notes how often the city was drawn. */
function shadowMap() {
  const scene = new Scene()
  scene.background = new Color('red')
  const city = vi.fn()
  const renderer = {
    domElement: new EventTarget(),
    getRenderTarget: () => null,
    setRenderTarget() {},
    getClearAlpha: () => 1,
    getClearColor() {},
    setClearColor() {},
    clear() {},
    render: (drawn: Scene) => drawn === scene && city(drawn.background),
  }
  return { scene, city, renderer, map: new BuildingShadowMap(renderer as unknown as WebGLRenderer) }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('document', page)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('draws once when tiles stop coming, over all that are there', () => {
  const { map, scene, city } = shadowMap()
  const { bounds } = map
  const sections = new Map([['9,9', section(false)]])
  map.render(scene, sections, 100)
  expect(bounds.toArray()).toEqual([0, 0, 1, 1])
  for (const key of ['2,-1', '3,-1', '2,1']) {
    map.scheduleRender(scene, sections.set(key, section(true)), 100)
    vi.advanceTimersByTime(90)
  }
  expect(city).not.toHaveBeenCalled()
  vi.advanceTimersByTime(10)
  expect(city).toHaveBeenCalledExactlyOnceWith(null) // no sky, which would be white ground
  expect(scene.background).toEqual(new Color('red'))
  expect(bounds.toArray()).toEqual([300, 50, 100, 150])
  expect(map.bounds).toBe(bounds)
})

it('comes back by itself after it was switched off, put away or lost', () => {
  const { map, scene, city, renderer } = shadowMap()
  const { texture } = map
  map.setEnabled(false)
  map.scheduleRender(scene, new Map([['0,0', section(true)]]), 100)
  vi.runAllTimers()
  expect(city).toHaveBeenCalledTimes(0)
  map.setEnabled(true)
  vi.runAllTimers()
  expect(city).toHaveBeenCalledTimes(1)

  map.releaseRenderTargets()
  expect(map.rtA.width).toBe(1)
  page.dispatchEvent(new Event('visibilitychange'))
  vi.runAllTimers()
  expect(city).toHaveBeenCalledTimes(2)
  expect([map.rtA.width, map.texture === texture]).toEqual([512, true])

  renderer.domElement.dispatchEvent(new Event('webglcontextrestored'))
  vi.runAllTimers()
  expect(city).toHaveBeenCalledTimes(3)

  map.scheduleRender(scene, new Map([['0,0', section(true)]]), 100)
  map.dispose()
  map.dispose()
  vi.runAllTimers()
  expect(city).toHaveBeenCalledTimes(3)
})
