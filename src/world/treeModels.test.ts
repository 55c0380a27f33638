import type { BufferGeometry } from 'three'
import { expect, it } from 'vitest'
import { createClumpModels } from './treeModels'

/** The triangles above the ground that have an area, with their corners rounded to centimetres. */
function trianglesOf({ attributes, index }: BufferGeometry, position: 'position' | 'later') {
  const corners = Array.from(index?.array ?? [], (i) => {
    const at = attributes[position]
    return [at.getX(i), at.getY(i), at.getZ(i)].map((metres) => Math.round(100 * metres)).join()
  })
  const isAbove = (i: number) => attributes[position].getY(index?.getX(i) ?? 0) > -1
  return corners
    .flatMap((a, i) => (i % 3 || !isAbove(i) ? [] : [[a, corners[i + 1], corners[i + 2]]]))
    .filter((triangle) => new Set(triangle).size === 3)
    .map((triangle) => triangle.sort().join(' '))
    .sort()
}

it('clumps change their models without a jump', () => {
  const models = createClumpModels()
  for (const [i, { leaves, from }] of models.entries()) {
    if (i === 0) continue
    const before = models[i - 1].leaves
    expect(trianglesOf(before, 'later'), `at ${from} m`).toEqual(trianglesOf(leaves, 'position'))
    const [start, end] = [before.attributes.span.getX(0), before.attributes.span.getY(0)]
    expect(start).toBeGreaterThan(models[i - 1].from)
    expect(end).toBeLessThanOrEqual(from)
  }
})
