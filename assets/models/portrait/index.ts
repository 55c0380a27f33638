import { MathUtils, Vector3 } from 'three'
import { toGlb } from '../glb'
import { wholeBird } from '../wholeBird'
import { addBill, addHalfFace } from './face'
import { addLegs } from './feet'
import { addBody, addFoldedWing, addTail } from './plumage'
import { type Foot, type Stance, take } from './Stance'

const UP = new Vector3(0, 1, 0)
const CALM_HEIGHT = 23.2
/** Height at which the pigeons stand in their models, where posters have the upper edge of a sign. */
const GROUND = -0.4

interface Portrait {
  /** Height from the ground to the crown that the bird has when it is calm. */
  readonly height: number
  /** Degrees by which the bird faces left. Posters turn all models as if they looked straight at the viewer. */
  readonly facing: number
  /** Centimetres by which the bird stands ahead of the model's middle. */
  readonly ahead: number
  /** Centimetres by which the bird stands to the viewer's right of the model's middle. */
  readonly aside: number
  readonly stance: Stance
}

const standing: Foot = { at: [1.7, 0, 1.6], turn: 8, lifted: 0 }

const portraits = {
  /** A pigeon that looks out over its city. */
  proud: {
    height: 1.4,
    facing: -22,
    ahead: 1.2,
    aside: 0,
    stance: {
      body: -7,
      neck: [-3, -8, 0],
      throat: [4, -8, 0],
      head: [2, -10, 0],
      tail: 3,
      swell: 0.04,
      feet: [
        { ...standing, at: [1.7, 0, 0.2] },
        { ...standing, at: [1.7, 0, 3.2] },
      ],
    },
  },
  /** A pigeon that looks at something with one eye. Posters show it from below. */
  curious: {
    height: 1.4,
    facing: -32,
    ahead: -1,
    aside: 4.5,
    stance: {
      body: -4,
      neck: [4, 0, 0],
      throat: [8, 2, 0],
      head: [6, 4, -10],
      tail: 0,
      swell: 0.08,
      feet: [standing, standing],
    },
  },
  /** A strutting pigeon with a swollen neck. */
  cooing: {
    height: 1.45,
    facing: -26,
    ahead: 0.5,
    aside: 0,
    stance: {
      body: -10,
      neck: [10, -4, 0],
      throat: [14, -4, 0],
      head: [12, -4, 0],
      tail: 6,
      swell: 0.26,
      feet: [
        { at: [1.5, 3.4, 4.4], turn: 4, lifted: 1 },
        { ...standing, at: [1.3, 0, 0.9] },
      ],
    },
  },
} satisfies Record<string, Portrait>

/** Makes the model of a pigeon for posters, where it is seen from near. */
export function portrait(name: keyof typeof portraits): Promise<Uint8Array> {
  const { height, facing, ahead, aside, stance } = portraits[name]
  const bird = wholeBird([addBody, addTail, addBill], [addFoldedWing, addHalfFace])
  for (const { at, section } of bird.vertices) take(stance, at, section as number)
  addLegs(bird, stance)
  const scale = height / CALM_HEIGHT
  const turn = MathUtils.degToRad(facing)
  for (const { at } of bird.vertices) {
    at.z += ahead
    at.applyAxisAngle(UP, turn).x += aside
    at.multiplyScalar(scale)
    at.y += GROUND
  }
  return toGlb('Pigeon', bird)
}
