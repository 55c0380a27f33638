/*
 * Renders landmarks into one PNG as a grid of small pictures, with a software rasterizer instead
 * of a GPU. `sheet` reads the options, chooses the landmarks and builds each one's triangles;
 * `draw` turns, scales and shades them into a pixel buffer, which is then shrunk into its cell.
 */
import { writeFileSync } from 'node:fs'
import { createCanvas } from '@napi-rs/canvas'
import { Matrix4, Vector3 } from 'three'
import type { Geometry } from '@/procgen/meshes/GeometryAccumulator'
import { mapCityIds, type SketchLandmark, sketchLandmarks } from '../landmarks'
import { buildLandmark, famous } from './index'

const COLUMNS = 5
const [WIDTH, HEIGHT] = [330, 270]
/** Pixels are drawn this many times finer in both directions, and averaged. */
const FINER = 2
const sun = new Vector3(-0.5, 0.75, 0.45).normalize()

/**
 * Draws landmarks side by side, seen from above and from the side:
 *   node scripts/run.mjs assets/cities/landmarkShapes/sheet.ts london sheet.png [part of a name …] [--up 25] [--around 35]
 * Without a name it shows all famous landmarks of the city. Each one's number of triangles stands beside its name.
 */
export default function sheet([city, file, ...words]: string[]): void {
  // Takes the option and its value out of `words`. Both options must be read before `isAsked`
  // runs, or they would count as parts of names.
  const option = (name: string, value: number) => {
    const at = words.indexOf(name)
    return at < 0 ? value : Number(words.splice(at, 2)[1])
  }
  const up = option('--up', 28)
  const around = option('--around', 35)
  const isAsked = ({ key, names }: SketchLandmark) =>
    words.length ? words.some((word) => names.en.toLowerCase().includes(word.toLowerCase())) : key in famous
  const id = mapCityIds.find((known) => known === city) ?? 'london'
  const chosen = sketchLandmarks(id).filter(isAsked)
  const canvas = createCanvas(WIDTH * COLUMNS, HEIGHT * Math.ceil(chosen.length / COLUMNS))
  const context = canvas.getContext('2d')
  for (const [i, landmark] of chosen.entries()) {
    // One heading for all, so that `around` shows the same side of each landmark.
    const geometry = buildLandmark({ ...landmark, heading: 180 })
    const picture = createCanvas(WIDTH * FINER, HEIGHT * FINER)
    const pixels = picture.getContext('2d').createImageData(picture.width, picture.height)
    draw(geometry, pixels, up, around)
    // `putImageData` copies pixels one to one and cannot scale, so the picture of 660 by 540 gets
    // its own canvas and `drawImage` shrinks it.
    picture.getContext('2d').putImageData(pixels, 0, 0)
    const [x, y] = [(i % COLUMNS) * WIDTH, Math.floor(i / COLUMNS) * HEIGHT]
    context.drawImage(picture, x, y, WIDTH, HEIGHT)
    context.fillStyle = 'white'
    context.font = '13px sans-serif'
    context.fillText(`${landmark.names.en}  ${geometry.index.length / 3}`, x + 6, y + 16)
  }
  writeFileSync(file, canvas.toBuffer('image/png'))
}

interface Pixels {
  width: number
  height: number
  data: Uint8ClampedArray
}

/**
 * Draws a landmark. `up` and `around`: position of the viewer, degrees above the ground and to the right of the front.
 */
function draw({ position, index }: Geometry, { width, height, data }: Pixels, up: number, around: number): void {
  // The turn around the upright axis applies first, then the tilt. Afterwards the viewer looks
  // along z, and a larger z is nearer.
  const turn = new Matrix4()
    .makeRotationX((up * Math.PI) / 180)
    .multiply(new Matrix4().makeRotationY((-around * Math.PI) / 180))
  // The unturned points are kept for the light, so the sun stays fixed to the landmark when the
  // view changes.
  const points = Array.from({ length: position.length / 3 }, (_, i) => new Vector3().fromArray(position, 3 * i))
  const seen = points.map((point) => point.clone().applyMatrix4(turn))
  const [minX, maxX] = extent(seen.map(({ x }) => x))
  const [minY, maxY] = extent(seen.map(({ y }) => y))
  // Filling at most 0.88 of the picture leaves a margin of 6% at each edge. The loops below rely
  // on it, as they don't check whether a pixel lies inside.
  const scale = 0.88 * Math.min(width / (maxX - minX), height / (maxY - minY))
  for (const point of seen) {
    point.x = width / 2 + (point.x - (minX + maxX) / 2) * scale
    point.y = height / 2 - (point.y - (minY + maxY) / 2) * scale
  }
  const depth = new Float32Array(width * height).fill(-1e9)
  for (let i = 0; i < data.length; i += 4) data.set([70, 84, 104, 255], i)
  for (let i = 0; i < index.length; i += 3) {
    const [a, b, c] = [seen[index[i]], seen[index[i + 1]], seen[index[i + 2]]]
    const area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)
    // Rows count downwards, so triangles that face the viewer have a negative area. Skipping 0
    // also prevents a division by zero below.
    if (area >= 0) continue // faces away from the viewer
    const [p, q, r] = [points[index[i]], points[index[i + 1]], points[index[i + 2]]]
    const normal = q.clone().sub(p).cross(r.clone().sub(p)).normalize()
    // A flat roof gets 0.42 + 0.12 + 0.5 * 0.74, about 0.91; a face that looks straight down gets
    // 0.3.
    const light = 0.42 + 0.12 * normal.y + 0.5 * Math.max(0, normal.dot(sun))
    for (let y = Math.floor(Math.min(a.y, b.y, c.y)); y <= Math.max(a.y, b.y, c.y); y++) {
      for (let x = Math.floor(Math.min(a.x, b.x, c.x)); x <= Math.max(a.x, b.x, c.x); x++) {
        // `v` and `w` are the weights of b and c, and a has the rest. Inside the triangle none is
        // negative.
        const v = ((x - a.x) * (c.y - a.y) - (y - a.y) * (c.x - a.x)) / area
        const w = ((b.x - a.x) * (y - a.y) - (b.y - a.y) * (x - a.x)) / area
        if (v < 0 || w < 0 || v + w > 1) continue
        const near = a.z + v * (b.z - a.z) + w * (c.z - a.z)
        const pixel = y * width + x
        if (near <= depth[pixel]) continue
        depth[pixel] = near
        // Writes three of four bytes, so alpha keeps the 255 of the background. The array clamps
        // values over 255.
        data.set([255 * light, 205 * light, 110 * light], 4 * pixel)
      }
    }
  }
}

const extent = (values: number[]) => values.reduce(([min, max], v) => [Math.min(min, v), Math.max(max, v)], [1e9, -1e9])
