/*
 * Builds a ruler from stacked bars in alternating dark and light, with a label at the foot of a
 * bar and one at the top.
 */
import { BoxGeometry, Group, Mesh, MeshBasicMaterial } from 'three'
import { CSS2DObject } from 'three/addons/renderers/CSS2DRenderer.js'

const STEPS = [1, 2, 5, 10, 20, 50, 100]

const piece = new BoxGeometry()
const colours = [0x20242c, 0xffffff].map((color) => new MeshBasicMaterial({ color, fog: false }))

/** Creates a ruler as high as a landmark, `aside` metres to its right, with heights in metres beside it. */
export function createRuler(height: number, aside: number): Group {
  const ruler = new Group()
  // Takes the smallest step that gives at most 8 bars: a height of 45 gives 9 bars of 5, so the
  // step is 10.
  const step = STEPS.find((metres) => height / metres <= 8) ?? 200
  for (let foot = 0, i = 0; foot < height; foot += step, i++) {
    const length = Math.min(step, height - foot)
    const part = new Mesh(piece, colours[i % 2])
    part.scale.set(height / 80, length, height / 80)
    part.position.set(aside, foot + length / 2, 0)
    ruler.add(part)
    // Leaves out a number too close to the top one: at height 45, 40 is dropped.
    if (height - foot > step / 2) ruler.add(mark(aside, foot, `${foot}`))
  }
  return ruler.add(mark(aside, height, `${height} m`))
}

function mark(x: number, y: number, text: string): CSS2DObject {
  const element = document.createElement('div')
  element.className = 'mark'
  element.textContent = text
  const label = new CSS2DObject(element)
  label.position.set(x, y, 0)
  label.center.set(0, 0.5)
  return label
}
