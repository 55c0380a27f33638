import { BufferGeometry, ConeGeometry, CylinderGeometry, Float32BufferAttribute, SphereGeometry } from 'three'
import { fill, mergeShapes } from './shapes'

/** The shapes in which trees are drawn from a certain distance on, in world units. */
export interface TreeModel {
  from: number
  /** Crowns, and what grows below them. */
  leaves: BufferGeometry
  /** Missing where trunks are too thin to be seen. */
  trunks?: BufferGeometry
}

/**
 * The models of a single tree, the nearest first. They are 17 m high before the tree gets its size. From 500 m on a
 * crown is less than ten pixels wide, from 900 m on less than six.
 */
export const createTreeModels = (): TreeModel[] => [
  { from: 0, leaves: mark(crown(5, 8, 6)), trunks: trunk(6) },
  { from: 500, leaves: mark(crown(5.4, 5, 3)), trunks: trunk(3) },
  { from: 900, leaves: mark(new ConeGeometry(6.5, 7, 4, 1, true).translate(0, 12, 0), { even: [0.3, 0.3] }) },
]

const trunk = (sides: number) => new CylinderGeometry(0.5, 0.8, 8, sides, 1, true).translate(0, 4, 0)

/** A sphere that the shader bends into crowns of various shapes. */
const crown = (radius: number, around: number, up: number) => new SphereGeometry(radius, around, up).translate(0, 12, 0)

/** Distance from the middle of a clump's model to its outermost leaves. */
export const CLUMP_RADIUS = 17

/** A crown, or bushes, as a tip and rings of corners below it. There is no underside. Lengths are metres. */
interface Cap {
  x: number
  z: number
  tip: number
  rings: [y: number, radius: number][]
}

/** The trees of a clump: their places, the widths of their crowns, and how much higher these are than usual. */
const TREES = [
  { x: 0.5, z: 1, width: 1.3, lift: 2 },
  { x: 9, z: -1, width: 0.9, lift: -1 },
  { x: -1.5, z: 10, width: 1.1, lift: 1 },
  { x: -9, z: 1.5, width: 0.8, lift: -1.5 },
  { x: 0, z: -8.5, width: 1.05, lift: 0 },
]
const crowns = (tip: number, ...rings: Cap['rings']): Cap[] =>
  TREES.map(({ x, z, width, lift }) => ({
    x,
    z,
    tip: tip + lift,
    rings: rings.map(([y, radius]) => [y + lift, radius * width]),
  }))

/** Low bushes that hide the lawn between the trees. */
const BUSHES: Cap = { x: 0, z: 0, tip: 3, rings: [[0, 15]] }
// The five crowns, from near to far
const ROUND = crowns(17.5, [16.6, 3.3], [13, 5.8], [8.2, 4.5])
const ANGULAR = crowns(16.4, [14.6, 5.3], [8.2, 4.5])
const FLAT = crowns(15, [10.3, 6.8])
/** Three crowns that cover as much ground as the five before. */
const WIDE: Cap[] = [
  { x: -2, z: -4.5, tip: 16.5, rings: [[10.5, 10]] },
  { x: 8, z: 2, tip: 14, rings: [[9, 8]] },
  { x: -4, z: 9, tip: 15, rings: [[9.5, 8.5]] },
]
/** The whole clump as one crown. */
const WHOLE: Cap[] = [{ x: 0, z: 0, tip: 14.5, rings: [[9, 14]] }]

/** The same shapes with their first ring twice: crowns with one ring more can turn into them. */
const twice = (caps: readonly Cap[]): Cap[] => caps.map((cap) => ({ ...cap, rings: [cap.rings[0], ...cap.rings] }))
/** What crowns turn into that are no longer needed. */
const underground = (caps: readonly Cap[]): Cap[] =>
  caps.map((cap) => ({ ...cap, tip: -2, rings: cap.rings.map(() => [-3, 1]) }))

/**
 * The models of a clump of trees, the nearest first. With the distance its crowns get simpler, then fewer and larger.
 * Nobody sees it, since they change slowly, and each model ends in the shape with which the next one begins. Only in its
 * first 160 m a model stays as it is: a whole block of trees gets a new model at once, when its nearest tree is far
 * enough away.
 */
export const createClumpModels = (): TreeModel[] => [
  {
    from: 0,
    leaves: mergeShapes([change(ROUND, twice(ANGULAR), [100, 250], [0.4, 0.4]), change([BUSHES])]),
    trunks: mergeShapes(TREES.map(({ x, z }) => trunk(3).translate(x, 0, z))),
  },
  { from: 250, leaves: mergeShapes([change(ANGULAR, twice(FLAT), [410, 650], [0.4, 1]), change([BUSHES])]) },
  {
    from: 650,
    leaves: change([...FLAT, BUSHES], [...WIDE, ...underground([...FLAT.slice(WIDE.length), BUSHES])], [810, 950]),
  },
  { from: 950, leaves: change(WIDE, [...WHOLE, ...underground(WIDE.slice(1))], [1110, 1350]) },
  { from: 1350, leaves: change(WHOLE) },
]

/** Shapes that turn into the `later` ones between two distances from the camera. */
const change = (caps: readonly Cap[], later = caps, span?: Span, even: Look['even'] = [1, 1]): BufferGeometry =>
  mergeShapes(
    caps.map((cap, i) => {
      const { x, z } = cap === BUSHES ? BUSHES : TREES[i]
      return mark(toGeometry(cap), { foot: [x, z], even, shade: cap === BUSHES ? 0 : 0.9, span }, toGeometry(later[i]))
    }),
  )

const SIDES = 5

function toGeometry({ x, z, tip, rings }: Cap): BufferGeometry {
  const corners = [x, tip, z]
  const faces: number[] = []
  rings.forEach(([y, radius], ring) => {
    for (let i = 0; i < SIDES; i++) {
      const angle = (2 * Math.PI * i) / SIDES + x
      corners.push(x + radius * Math.sin(angle), y, z + radius * Math.cos(angle))
      const a = 1 + SIDES * ring + i
      const b = 1 + SIDES * ring + ((i + 1) % SIDES)
      if (ring === 0) faces.push(0, a, b)
      else faces.push(a - SIDES, a, b, a - SIDES, b, b - SIDES)
    }
  })
  return new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3)).setIndex(faces)
}

type Span = [start: number, end: number]

interface Look {
  /** x and z of the tree in a model of several trees. */
  foot?: [x: number, z: number]
  /** How smooth a crown is before and after it changes, 0 to 1. With few triangles, lumps would look crumpled. */
  even?: [before: number, after: number]
  /** How much neighbours darken the lower parts, 0 to 1. */
  shade?: number
  /** Distances from the camera between which the shape changes. */
  span?: Span
}

/** Stores in the vertices what the shader has to know about a tree. */
function mark(shape: BufferGeometry, look: Look = {}, later = shape): BufferGeometry {
  const { foot = [0, 0], even = [0, 0], shade = 0, span = [1e5, 1e6] } = look
  fill(fill(fill(shape, 'foot', foot), 'look', [...even, shade]), 'span', span)
  return shape.setAttribute('later', later.getAttribute('position'))
}
