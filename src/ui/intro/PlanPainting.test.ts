/*
 * Paints one plan twice in simulated time, hurrying at different moments, and compares the
 * finished pixels.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterEach, expect, it, vi } from 'vitest'
import { ProceduralCityPlan } from '@/procgen/ProceduralCityPlan'
import { PlanPainting } from './PlanPainting'

afterEach(() => vi.unstubAllGlobals())

it('paints the whole city, whether the player waits for it or hurries on', () => {
  vi.stubGlobal('document', { createElement: () => createCanvas(1, 1) })
  const plan = new ProceduralCityPlan(2)
  const paint = (hurriesAt: number) => {
    const painting = new PlanPainting(plan)
    for (let time = 1.4; time < 5.3; time += 1 / 60) {
      // At 3.65 everything has already started, so this changes nothing; at 1.65 it pulls forward
      // nearly all strips and all main roads. Repeating it has no further effect.
      if (time >= hurriesAt) painting.hurry(hurriesAt)
      painting.paint(time)
    }
    const { width, height } = painting.canvas
    expect(Math.max(width, height)).toBe(2048)
    return painting.canvas.getContext('2d')?.getImageData(0, 0, width, height).data ?? []
  }
  const waited = paint(3.65)
  const hurried = paint(1.65)
  let different = 0
  // Compares red alone, with some leeway because the number of translucent passes can differ and
  // each one rounds.
  for (let i = 0; i < waited.length; i += 4) if (Math.abs(waited[i] - hurried[i]) > 8) different++
  expect(different / (waited.length / 4)).toBeLessThan(0.001)
  expect(new Set(waited).size).toBeGreaterThan(10) // the painting isn't blank
})
