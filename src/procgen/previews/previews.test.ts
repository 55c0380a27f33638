/*
 * Steps through the drawing of map pictures by hand, on a fake page. Requested frames and started
 * encodings wait in two lists, and a test chooses when each one runs, which lets pictures finish
 * late or out of order. The set of addresses shrinks when one is revoked, so its size tells how
 * many pictures are still held.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ProceduralCityPlan } from '../ProceduralCityPlan'
import {
  getProceduralOverviewUrl,
  getProceduralPreviewTileUrl,
  proceduralPreviewState,
  setProceduralPlan,
} from '../registry'
import { renderProceduralPreviews } from './renderProceduralPreviews'

// A page that draws nothing, and encodes when it is told to.
let frames: (() => void)[]
let encodings: { width: number; finish: () => void }[]
let urls: Set<string>

beforeEach(() => {
  frames = []
  encodings = []
  urls = new Set()
  const createElement = () => {
    const canvas = {
      width: 0,
      height: 0,
      getContext: () => new Proxy({ canvas }, { get: (own, name) => (name === 'canvas' ? own.canvas : () => {}) }),
      // The blob is only an object whose size is the canvas width. The address made from it then
      // shows which kind of picture it holds.
      toBlob: (done: (picture: Blob) => void) =>
        encodings.push({ width: canvas.width, finish: () => done({ size: canvas.width } as Blob) }),
    }
    return canvas
  }
  vi.stubGlobal('document', { createElement })
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame))
  let count = 0
  vi.spyOn(URL, 'createObjectURL').mockImplementation((picture) => {
    const url = `${(picture as Blob).size} pixels, ${++count}`
    urls.add(url)
    return url
  })
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation((url) => void urls.delete(url))
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

function start(seed: number, tilesX: number, tilesY: number) {
  setProceduralPlan(new ProceduralCityPlan(seed, tilesX, tilesY))
  renderProceduralPreviews()
}

function drawFrames(count = Infinity) {
  // A frame may ask for the next one while it runs. The length is read anew each time, so without
  // a count this goes on until no frame is left.
  for (let i = 0; i < count && frames.length; i++) frames.shift()?.()
}

test('every tile gets a picture, and the finished overview replaces the first one', () => {
  start(1, 2, 2)
  drawFrames()
  expect(encodings.map(({ width }) => width)).toEqual([2048, 512, 512, 512, 512, 2048])
  const [quick, ...others] = encodings
  const before = proceduralPreviewState.version
  for (const { finish } of others) finish()
  quick.finish() // the slowest: nobody needs it any more
  // Four tiles and the finished overview make five changes. The quick overview, encoded last, must
  // add no sixth.
  expect(proceduralPreviewState.version).toBe(before + 5)
  expect(getProceduralPreviewTileUrl('14_2001_5680')).toBe('512 pixels, 2')
  expect(getProceduralOverviewUrl()).toBe('2048 pixels, 5')
})

test('a new city ends the drawing of the one before it, and gives its pictures back', () => {
  start(1, 6, 6)
  drawFrames(1)
  // Empties the shared list but keeps the first city's encodings, so that the widths checked below
  // belong to the second city alone.
  const late = encodings.splice(0)
  late[0].finish()
  expect(getProceduralOverviewUrl()).not.toBeNull()

  start(2, 1, 1)
  expect([getProceduralOverviewUrl(), urls.size]).toEqual([null, 0])
  for (const { finish } of late) finish()
  drawFrames()
  expect(urls.size).toBe(0)
  expect(encodings.map(({ width }) => width)).toEqual([2048, 512, 2048])
  for (const { finish } of encodings) finish()
  // Three pictures were published, but the second overview revokes the first: one tile and one
  // overview remain.
  expect(urls.size).toBe(2)
})
