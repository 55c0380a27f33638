/*
 * Checks the sign helpers by numbers, without painting a texture: text styles, spacing, the rim,
 * rivets, the arms of the poles and the list of fonts. The drawing context is a stub that records
 * its calls, and the poles are built from bare objects, so no renderer is needed. Expected values
 * follow from the small inputs in each test.
 */
import { Box3, Group, Object3D } from 'three'
import { expect, test } from 'vitest'
import { createParams } from '../../params/applyLook'
import { defaultCapsuleParams } from '../../params/capsuleParams'
import type { Poster } from '../Poster'
import { availableFontFamilyOptions } from './availableFontFamilyOptions'
import { placeRivets } from './createBoard'
import { createPoles } from './createPoles'
import { shrinkEvenly } from './paintSign'
import { drawSpacedText, measureTextWidthWithSpacing, resolveSignTextStyle } from './typography'

test('a sign has its own text style, and takes what it leaves open from the style of both', () => {
  const params = {
    ...defaultCapsuleParams(),
    fontSize: 80,
    sign1FontSize: null,
    sign2FontSize: 50,
    sign2TextOffsetY: 0,
  }
  expect(resolveSignTextStyle(params, 'sign1')).toMatchObject({ fontSize: 80, letterSpacing: 0, textOffsetY: 14 })
  // An offset of 0 is a value of its own. Only null and undefined fall back to the value of both
  // signs.
  expect(resolveSignTextStyle(params, 'sign2')).toMatchObject({ fontSize: 50, textOffsetY: 0 })
  expect(resolveSignTextStyle(params, 'sign2').font).toMatch(/^normal 900 50px Overpass,/)
})

test('letter spacing is not added after the last letter, and spaced text stays centred', () => {
  const drawn: [string, number][] = []
  // Each character is 10 pixels wide here. Spreading the text counts the dove as one character,
  // although it takes two UTF-16 units.
  const context = {
    measureText: (text: string) => ({ width: 10 * [...text].length }),
    fillText: (text: string, x: number) => drawn.push([text, x]),
  } as unknown as CanvasRenderingContext2D
  // Five letters and four gaps: 5 * 10 - 4 * 2 = 42.
  expect(measureTextWidthWithSpacing(context, 'Zoduz', -2)).toBe(42)
  expect(measureTextWidthWithSpacing(context, '', -2)).toBe(0)
  drawSpacedText(context, 'a🕊b', 100, 0, 5)
  drawSpacedText(context, 'coo', 100, 0)
  // The spaced text is 3 * 10 + 2 * 5 = 40 wide, so it starts at 100 - 20 = 80 and advances by 15.
  // Without spacing the word is drawn in one piece, from 100 - 15 = 85.
  expect(drawn).toEqual([
    ['a', 80],
    ['🕊', 95],
    ['b', 110],
    ['coo', 85],
  ])
})

test.each([0, 40, 160])('the rim of a sign is equally wide on all sides, with a point of %i pixels', (point) => {
  const outer = { width: 500, height: 200, point, radius: 20 }
  const inner = shrinkEvenly(outer, 13)
  // The inner board starts 13 pixels from the left edge of the outer one, so its own lengths are
  // counted from there. Both the shoulder, where the slant begins, and the tip are tested.
  const [shoulder, tip] = [13 + inner.width, 13 + inner.width + inner.point]
  // Distance to the line from the outer shoulder at (500, 0) to the outer tip at (500 + point,
  // 100), where 100 is half the height. With a point of 0 it is simply the distance to a vertical
  // edge.
  const toEdge = (
    x: number,
    y: number, // distance from a point in the upper half to the right edge
  ) => (100 * (outer.width - x) + point * y) / Math.hypot(100, point)
  expect([toEdge(shoulder, 13), toEdge(tip, 100), (outer.height - inner.height) / 2]).toEqual([
    expect.closeTo(13),
    expect.closeTo(13),
    13,
  ])
})

test('an arrow has a fifth rivet, in its point', () => {
  const plan = { text: '', textStyle: resolveSignTextStyle(defaultCapsuleParams(), 'sign1'), width: 2, height: 1 }
  expect(placeRivets({ ...plan, point: 0 }, 0.1)).toHaveLength(4)
  // The rivet in the point comes first in the list. A negative point is on the left, hence its
  // negative x.
  const [inPoint, ...corners] = placeRivets({ ...plan, point: -0.4 }, 0.1)
  expect(inPoint[0]).toBeCloseTo(-1.288)
  expect(corners).toHaveLength(4)
})

test('arms reach from the pole to the edges of the signs and beyond, level with them', () => {
  const params = { ...createParams('Main', 'Arctic'), poleRealistic: false, poleRotY: 0, poleRotZ: 0 }
  Object.assign(params, { poleX: 1, poleY: -2, poleZ: 0.5, poleHeight: 6, bracketRadius: 0.1, bracketExtension: 0.3 })
  // The edges end up at x = -2, y = 2 and at x = 1, y = 1 in the world. The second is exactly at
  // the x of the pole.
  const edges = [-2, 1].map((x, i) => {
    const [sign, edge] = [new Group(), new Object3D()]
    sign.position.set(x + 1, 2 - i, 3)
    edge.position.x = -1
    sign.add(edge)
    return edge
  })
  const poles = createPoles(params, {} as Poster, edges)
  poles.refresh?.()
  const [pole] = poles.object.children
  const [, ...arms] = pole.children.filter(({ visible }) => visible) // the second sign is at the pole and needs no arm
  expect(arms).toHaveLength(1)
  // Box3 doesn't update the matrices of parents, so without this the position of the pole could be
  // missing from the box.
  poles.object.updateMatrixWorld()
  const { min, max } = new Box3().setFromObject(arms[0], true)
  // The arm runs from the pole at x = 1 to the edge at -2 and 0.3 beyond. Its radius of 0.1 lies
  // around y = 2, the height of the sign, and z = 0.5, the depth of the pole.
  expect(min.toArray().map((value) => Number(value.toFixed(3)))).toEqual([-2.3, 1.9, 0.4])
  expect(max.toArray().map((value) => Number(value.toFixed(3)))).toEqual([1, 2.1, 0.6])

  params.showPole = false
  poles.refresh?.()
  expect(poles.object.children).toHaveLength(0)
})

test('signs can be written in the fonts of the page, in common ones, and in what they have', () => {
  const [fontFamily, custom] = [defaultCapsuleParams().fontFamily, 'Georgia, serif']
  // Quotes, a duplicate and an empty name are there on purpose: the list has to show each font
  // once, without quotes, sorted regardless of case.
  const pageFonts = ['"Zilla Slab"', 'arial', "'Overpass'", 'Overpass', '']
  const options = availableFontFamilyOptions(
    { fontFamily, sign1FontFamily: custom, sign2FontFamily: custom },
    pageFonts,
  )
  expect([...options.keys()].slice(0, 5)).toEqual(['arial', 'Overpass', 'Zilla Slab', 'Nimbus Sans L', 'System UI'])
  expect(options.get('arial')).toBe('Arial, sans-serif')
  expect(options.get('Zilla Slab')).toBe('"Zilla Slab", Arial, sans-serif')
  // Both signs use the same custom font, yet it is listed once, after the shared one.
  expect([...options.keys()].slice(-2)).toEqual([`Custom: ${fontFamily}`, `Custom: ${custom}`])
})
