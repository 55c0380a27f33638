import { Color, Vector2, Vector3 } from 'three'
import { BUILDING_DEFAULTS, type BuildingParameters } from '@/core/cities/buildingDefaults'
import type { BuildingLook } from '@/core/cities/types'
import type { Rgb, Vec2, Vec3 } from '@/core/cities/values'
import type { Uniforms } from '../surface'

type Value = BuildingParameters[keyof BuildingParameters]
const parameters = Object.entries(BUILDING_DEFAULTS) as [keyof BuildingParameters, Value][]

/** A uniform for each building parameter, with the city's value or the default. */
export const parameterUniforms = (look: BuildingLook): Uniforms =>
  Object.fromEntries(parameters.map(([name, byDefault]) => [name, { value: copyOf(look[name], byDefault) }]))

/** The value as three.js has it. A colour or vector with missing components is replaced by the default. */
function copyOf(value: Value | undefined, byDefault: Value) {
  if (typeof byDefault !== 'object') return value ?? byDefault
  const chosen = isComplete(value, byDefault) ? value : byDefault
  if ('r' in chosen) return new Color(chosen.r, chosen.g, chosen.b)
  const { x, y, z }: Partial<Vec3> = chosen
  return z === undefined ? new Vector2(x, y) : new Vector3(x, y, z)
}

const isComplete = (value: Value | undefined, like: Rgb | Vec2 | Vec3): value is Rgb | Vec2 | Vec3 =>
  typeof value === 'object' && Object.keys(like).every((part) => typeof Reflect.get(value, part) === 'number')
