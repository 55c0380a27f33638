import { Color, Group, Scene, type WebGLRenderer } from 'three'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { BuildingShadowMap } from './BuildingShadowMap'

const section = (loaded: boolean) => ({ loaded, container: new Group() })

/** A shadow map whose renderer records how often it draws the city. */
function shadowMap() {
  const scene = new Scene()
  scene.background = new Color('red')
  const city = vi.fn()
  const renderer = {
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

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('draws once after the last of several new tiles, and covers all loaded tiles', () => {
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
  expect(city).toHaveBeenCalledExactlyOnceWith(null) // no background: the white sky would count as buildings
  expect(scene.background).toEqual(new Color('red'))
  expect(bounds.toArray()).toEqual([300, 50, 100, 150])
  expect(map.bounds).toBe(bounds)
})

it('keeps its texture object when its memory is released, and draws nothing while it is disabled', () => {
  const { map, scene, city } = shadowMap()
  const { texture } = map
  const draw = () => {
    map.scheduleRender(scene, new Map([['0,0', section(true)]]), 100)
    vi.runAllTimers()
    return city.mock.calls.length
  }
  expect(draw()).toBe(1)
  map.releaseRenderTargets()
  expect(map.rtA.width).toBe(1)
  expect(draw()).toBe(2)
  expect([map.rtA.width, map.texture === texture]).toEqual([512, true])

  map.setEnabled(false)
  expect(draw()).toBe(2)
  map.setEnabled(true)
  map.scheduleRender(scene, new Map([['0,0', section(true)]]), 100)
  map.dispose()
  map.dispose()
  vi.runAllTimers()
  expect(city).toHaveBeenCalledTimes(2)
})
