/*
 * Checks that the wrapped render and compile methods run in sRGB and restore the previous working
 * space even when drawing throws.
 */
import { ColorManagement, type WebGLRenderer } from 'three'
import { expect, it } from 'vitest'
import { drawInScreenColors } from './screenColors'

it('changes the colour space of three.js only during a render, even if it fails', () => {
  const seen: string[] = []
  // Recording comes before the throw, so the space inside the failing call is still captured.
  const draw = () => {
    seen.push(ColorManagement.workingColorSpace)
    throw new Error('a bad frame')
  }
  const renderer = { render: draw, compile: draw } as unknown as WebGLRenderer
  drawInScreenColors(renderer)
  const before = ColorManagement.workingColorSpace
  for (const part of [renderer.render, renderer.compile] as (() => void)[]) {
    expect(part).toThrow('a bad frame')
    expect(ColorManagement.workingColorSpace).toBe(before)
  }
  expect(seen).toEqual(['srgb', 'srgb'])
})
