import { type Geometry, GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { Facade, Roof } from '@/procgen/records'
import type { SketchLandmark } from '../landmarks'
import { amsterdam } from './amsterdam'
import { arch } from './arch'
import { block } from './block'
import { bridge } from './bridge'
import { church } from './church'
import { column } from './column'
import { dome } from './dome'
import { fort } from './fort'
import { garden, greenhouse } from './garden'
import { gate } from './gate'
import { hall } from './hall'
import { london } from './london'
import { museum } from './museum'
import { nyc } from './nyc'
import { obelisk } from './obelisk'
import { pagoda } from './pagoda'
import { palace } from './palace'
import { paris } from './paris'
import { Sculptor, type Shape } from './Sculptor'
import { ship } from './ship'
import { slab } from './slab'
import { spire } from './spire'
import { stadium } from './stadium'
import { station } from './station'
import { statue } from './statue'
import { temple } from './temple'
import { theatre } from './theatre'
import { tokyo } from './tokyo'
import { tower } from './tower'
import { wheel } from './wheel'

/** Shapes of ordinary landmarks, by the `form` in their table. */
export const forms: Record<string, Shape> = {
  arch,
  block,
  bridge,
  church,
  column,
  dome,
  fort,
  garden,
  gate,
  greenhouse,
  hall,
  museum,
  obelisk,
  pagoda,
  palace,
  ship,
  slab,
  spire,
  stadium,
  station,
  statue,
  temple,
  theatre,
  tower,
  wheel,
}

/** Shapes of famous landmarks, by the landmark's key. They are used in place of `forms`. */
export const famous: Record<string, Shape> = { ...london, ...paris, ...nyc, ...amsterdam, ...tokyo }

/** The geometry of a landmark, turned as in its city, on the ground around a point. */
export function buildLandmark(landmark: SketchLandmark, x = 0, z = 0): Geometry {
  const shape = famous[landmark.key] ?? forms[landmark.form]
  const out = new GeometryAccumulator()
  shape?.(new Sculptor(out, x, z, landmark.heading).paint(Facade.stone, Roof.metal), landmark)
  const geometry = out.build()
  if (!geometry) throw new Error(`Nobody builds ${landmark.key}, whose form is "${landmark.form}".`)
  return geometry
}
