import { Color, LinearSRGBColorSpace, type ShaderMaterial } from 'three'
import { TUNABLE, writeColor } from '@/render/city/overrides'
import type { CityGrid } from '@/world/CityGrid'
import { surfacesOf } from '@/world/presentation/tuning'
import { join } from '../../panel'
import { type Accessor, at, live } from '../records'
import { building, type Uniforms, windowGlow, windows } from './buildingUniforms'

/** For each kind of surface, a uniform that only its materials have. */
const MARKS = {
  water: 'waterColor',
  building: 'windowGlowStrength',
  grass: 'grassColor',
  tree: 'treeVariation',
  trunk: 'barkColor',
  terrain: 'terrainWarmSage',
  road: 'headlightSpacing',
}

/** Uniforms that have to be equal on all ground, though each tile has a ground material of its own. */
const AIR = [
  ...['groundFogStrength', 'groundFogHeight', 'groundLevel'],
  ...['farFadeStart', 'farFadeEnd', 'displacementIntensity'],
]

type Surfaces = (uniform: string) => ShaderMaterial[]

/** Settings for the look of a city's surfaces. They are read from the first material of a kind, and written to all. */
export function cityLook(city: CityGrid) {
  // Creates the shared materials that no tile has needed yet, so that they can be tuned too.
  for (const kind of ['building', 'road', 'grass', 'water'] as const) {
    city.shaderManager?.getSharedShader(kind, city.currentCity, false)
  }
  const surfaces = surfacesWith(city)
  copyFogToNewGround(city)
  const intensity = everywhere(surfaces, 'displacementIntensity')
  return {
    shaders: {
      water: live(onGround(city, surfaces, 'water')),
      building: onBuildings(surfaces, building),
      grass: live(onGround(city, surfaces, 'grass')),
      tree: live({ ...onGround(city, surfaces, 'tree'), ...onGround(city, surfaces, 'trunk') }),
      terrain: live(onGround(city, surfaces, 'terrain')),
      displacement: live({ intensity, enabled: [() => intensity[0]() > 0] }),
      road: live(onGround(city, surfaces, 'road')),
      traffic: carLights(city),
      windowGlow: onBuildings(surfaces, windowGlow),
      windows: onBuildings(surfaces, windows),
    },
    groundFog: {
      groundFogStrength: everywhere(surfaces, 'groundFogStrength'),
      groundFogHeight: everywhere(surfaces, 'groundFogHeight'),
      groundLevel: everywhere(surfaces, 'groundLevel'),
    },
    unread: unreadOf(surfaces(MARKS.building)[0], {
      shaders: { building, windowGlow, windows },
    }),
  }
}

/** Finds all materials that have a uniform. Requests of the same moment share one search through the city. */
function surfacesWith(city: CityGrid): Surfaces {
  let found: ShaderMaterial[] | null = null
  return (uniform) => {
    if (!found) {
      found = [...surfacesOf(city)]
      queueMicrotask(() => {
        found = null
      })
    }
    return found.filter(({ uniforms }) => uniforms[uniform])
  }
}

/** Gives the ground of new tiles the same fog and relief as the ground that is already there. */
function copyFogToNewGround({ gridSections, shaderManager }: CityGrid): void {
  if (!shaderManager) return
  const create = shaderManager.createTerrainShader
  shaderManager.createTerrainShader = (...place) => {
    const material = create.apply(shaderManager, place)
    const [neighbour] = gridSections.values()
    const air = (neighbour?.terrain?.material as ShaderMaterial | undefined)?.uniforms
    for (const name of AIR) if (air?.[name] && material.uniforms[name]) material.uniforms[name].value = air[name].value
    return material
  }
}

const everywhere = (surfaces: Surfaces, name: string): Accessor<number> => [
  () => surfaces(name)[0]?.uniforms[name].value,
  (value) => {
    for (const { uniforms } of surfaces(name)) uniforms[name].value = value
  },
]

/** Accessors for a kind of surface. The city also applies written values to tiles that are loaded later. */
function onGround(city: CityGrid, surfaces: Surfaces, kind: keyof typeof TUNABLE): Record<string, Accessor> {
  const category = kind === 'trunk' ? 'tree' : kind
  const accessors = Object.entries(TUNABLE[kind]).map(([field, name]): [string, Accessor] => {
    const write = (value: unknown) =>
      city.applyShaderOverrideForCategory(category, { ...city.shaderOverrides?.[category], [field]: value })
    return [field, [() => readPart(surfaces(MARKS[kind])[0], name), write]]
  })
  return Object.fromEntries(accessors)
}

function onBuildings(surfaces: Surfaces, fields: Uniforms): object {
  const accessorOf = (name: string, part?: string): Accessor => [
    () => readPart(surfaces(MARKS.building)[0], name, part),
    (value) => {
      const before = readPart(surfaces(MARKS.building)[0], name, part)
      for (const material of surfaces(MARKS.building)) {
        if (readPart(material, name, part) !== before) continue // statues keep their own values
        writePart(material, name, part, value)
        material.transparent = material.uniforms.buildingOpacity.value < 1
      }
    },
  ]
  const accessors = Object.entries(fields).map(([field, uniform]): [string, Accessor] => {
    if (typeof uniform !== 'string') return [field, keep(onBuildings(surfaces, uniform))]
    const [name, part] = uniform.split('.')
    if (part !== 'rgb') return [field, accessorOf(name, part)]
    return [field, keep(live({ r: accessorOf(name, 'r'), g: accessorOf(name, 'g'), b: accessorOf(name, 'b') }))]
  })
  return live(Object.fromEntries(accessors))
}

const keep = (record: object): Accessor => [() => record]

function readPart(material: ShaderMaterial | undefined, name: string, part?: string) {
  const value = material?.uniforms[name]?.value
  if (part === 'tint') return `#${value.getHexString()}`
  if (part) return value[part]
  // The city's materials hold screen colours, so their text is not converted from linear light.
  return value instanceof Color ? `#${value.getHexString(LinearSRGBColorSpace)}` : value
}

function writePart({ uniforms }: ShaderMaterial, name: string, part: string | undefined, value: unknown): void {
  const uniform = uniforms[name]
  if (part === 'tint') uniform.value.set(value)
  else if (part) uniform.value[part] = value
  else if (uniform.value instanceof Color) writeColor(uniform.value, value)
  else uniform.value = value
}

/**
 * Paths of settings whose uniforms the material's shaders never use. The warm gold counts as used, since statues have
 * it.
 */
function unreadOf(material: ShaderMaterial, fields: Uniforms, path = ''): string[] {
  const glsl = `${material.fragmentShader} ${material.vertexShader} landmarkWarmGold`
  return Object.entries(fields).flatMap(([field, uniform]) => {
    if (typeof uniform !== 'string') return unreadOf(material, uniform, join(path, field))
    const [name, part] = uniform.split('.')
    if (new RegExp(`\\b${name}\\b`).test(glsl)) return []
    const own = join(path, field)
    return part === 'rgb' ? [`${own}.r`, `${own}.g`, `${own}.b`] : [own]
  })
}

function carLights({ roadTraffic }: CityGrid) {
  if (!roadTraffic) return {}
  const { config, lights } = roadTraffic
  const setting = (name: 'carsPerKm' | 'lightSize'): Accessor<number> => [
    () => config[name],
    (value) => roadTraffic.updateConfig(name, value),
  ]
  const [head, tail] = [lights.headlightMaterial.uniforms, lights.taillightMaterial.uniforms]
  return live({
    carsPerKm: setting('carsPerKm'),
    lightSize: setting('lightSize'),
    headlightIntensity: at(head.glowIntensity, 'value'),
    headlightFalloff: at(head.glowFalloff, 'value'),
    taillightIntensity: at(tail.glowIntensity, 'value'),
    taillightFalloff: at(tail.glowFalloff, 'value'),
  })
}
