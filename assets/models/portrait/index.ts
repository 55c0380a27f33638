import { MathUtils, Vector3 } from 'three'
import { toGlb } from '../glb'
import { wholeBird } from '../wholeBird'
import { addBill, addHalfFace } from './face'
import { addLegs } from './feet'
import { addBody, addFoldedWing, addTail } from './plumage'
import { type Stance, take } from './Stance'

const UP = new Vector3(0, 1, 0)

const stances: Stance[] = [
  // Surveys its city, and is proud of it.
  {
    facing: -26,
    body: -7,
    neck: [-3, -8, 0],
    throat: [4, -8, 0],
    head: [2, -10, 0],
    tail: 3,
    swell: 0.04,
    feet: [
      { at: [1.7, 0, 2.6], turn: 10, lifted: 0 },
      { at: [1.7, 0, 0.9], turn: 6, lifted: 0 },
    ],
  },
  // Has heard something, and looks at it with one eye.
  {
    facing: 0,
    body: -10,
    neck: [0, -10, 0],
    throat: [0, -14, 4],
    head: [4, -16, 12],
    tail: 0,
    swell: 0.1,
    feet: [
      { at: [1.7, 0, 1.6], turn: 8, lifted: 0 },
      { at: [1.7, 0, 1.6], turn: 8, lifted: 0 },
    ],
  },
  // Coos, bows and struts.
  {
    facing: -26,
    body: -6,
    neck: [14, -4, 0],
    throat: [26, -4, 0],
    head: [8, -4, 0],
    tail: 8,
    swell: 0.34,
    feet: [
      { at: [1.6, 2.2, 4.2], turn: 4, lifted: 1 },
      { at: [1.3, 0, 0.6], turn: 4, lifted: 0 },
    ],
  },
]

/** A pigeon for posters, seen large. */
export function portrait(number: number): Promise<Uint8Array> {
  const stance = stances[number]
  const bird = wholeBird([addBody, addTail, addBill], [addFoldedWing, addHalfFace])
  for (const { at, section } of bird.vertices) take(stance, at, section as number)
  addLegs(bird, stance)
  const scale = 1.4 / 23.2
  const facing = MathUtils.degToRad(stance.facing)
  for (const { at } of bird.vertices) at.applyAxisAngle(UP, facing).multiplyScalar(scale).y -= 0.4
  return toGlb('Pigeon', bird)
}
