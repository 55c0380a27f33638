import { arch } from './arch'
import { block } from './block'
import { bridge } from './bridge'
import { church } from './church'
import { column } from './column'
import { dome } from './dome'
import { fort } from './fort'
import { garden } from './garden'
import { gate } from './gate'
import { hall } from './hall'
import { lattice } from './lattice'
import { londonEye } from './london/londonEye'
import { museum } from './museum'
import { statueOfLiberty } from './nyc/statueOfLiberty'
import { obelisk } from './obelisk'
import { pagoda } from './pagoda'
import { palace } from './palace'
import { arcDeTriomphe } from './paris/arcDeTriomphe'
import { eiffelTower } from './paris/eiffelTower'
import type { Shape } from './Sculptor'
import { ship } from './ship'
import { slab } from './slab'
import { spire } from './spire'
import { stadium } from './stadium'
import { station } from './station'
import { statue } from './statue'
import { temple } from './temple'
import { theatre } from './theatre'
import { tokyoTower } from './tokyo/tokyoTower'
import { tower } from './tower'
import { wheel } from './wheel'

/** Landmarks that everybody knows, by their key. */
export const famous: Record<string, Shape> = {
  'custom/Statue of Liberty': statueOfLiberty,
  'relation/4247312': tokyoTower,
  'way/204068874': londonEye,
  'way/226413508': arcDeTriomphe,
  'way/5013364': eiffelTower,
  'way/99100000201': lattice, // Crystal Palace
}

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
