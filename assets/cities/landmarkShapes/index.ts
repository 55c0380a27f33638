import { arch } from './arch'
import { block } from './block'
import { bridge } from './bridge'
import { church } from './church'
import { column } from './column'
import { dome } from './dome'
import { famous } from './famous'
import { fort } from './fort'
import { garden } from './garden'
import { gate } from './gate'
import { hall } from './hall'
import { museum } from './museum'
import { obelisk } from './obelisk'
import { pagoda } from './pagoda'
import { palace } from './palace'
import type { Shape } from './Sculptor'
import { ship } from './ship'
import { slab } from './slab'
import { spire } from './spire'
import { stadium } from './stadium'
import { station } from './station'
import { statue } from './statue'
import { temple } from './temple'
import { theatre } from './theatre'
import { tower } from './tower'
import { wheel } from './wheel'

/** By the `form` of the landmark tables. */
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

export const shapeOf = ({ key, form }: { key: string; form: string }): Shape | undefined => famous[key] ?? forms[form]
