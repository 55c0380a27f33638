import {
  Color,
  type IUniform,
  ShaderMaterial,
  type ShaderMaterialParameters,
  type Texture,
  UniformsLib,
  UniformsUtils,
  Vector2,
  Vector4,
} from 'three'
import type { CityConfig } from '@/core/cities/types'
import type { Rgb } from '@/core/cities/values'
import './chunks'
import { declareParameters } from './parameters'

export type Uniforms = Record<string, IUniform>

/** The small pictures from which every surface takes its unevenness: only their red is read. */
export interface SurfaceTextures {
  aoTexture: Texture
  gradientTexture: Texture
  noiseTexture: Texture
}

/** Heights of the ground under one tile: red is metres. */
export interface Heightmap {
  texture: Texture | null
  /** From the tile's centre. */
  bounds: { min_x: number; max_x: number; min_z: number; max_z: number }
  /** World position of the tile's centre. */
  tileOffset: Partial<{ x: number; z: number }>
}

/** What a material is made from. */
export interface SurfaceSource {
  readonly city: CityConfig
  readonly textures: SurfaceTextures
  readonly heightmap: Heightmap | null
}

/** Colours are used as they are written: no colour space, and tints may be above 1. */
export const toColor = ({ r, g, b }: Rgb) => new Color(r, g, b)

interface SurfaceParts extends ShaderMaterialParameters {
  fragmentShader: string
  /** Values of uniforms that the fragment shader need not declare. */
  parameters?: Record<string, number | Rgb>
}

/** A material that stands in the city's light and air. */
export function createSurface(
  { city, heightmap }: SurfaceSource,
  { parameters = {}, fragmentShader, uniforms, defines, ...settings }: SurfaceParts,
  edgeFadeWidth = city.visuals.fog.edgeFadeWidth ?? 100,
): ShaderMaterial {
  const { skyColor, groundColor } = city.visuals.lighting
  return new ShaderMaterial({
    fog: true,
    ...settings,
    fragmentShader: declareParameters(parameters, fragmentShader) + fragmentShader,
    uniforms: {
      ...UniformsUtils.clone(UniformsLib.fog), // the renderer keeps it up to date
      ...airUniforms(city, edgeFadeWidth),
      skyColor: { value: toColor(skyColor) },
      groundColor: { value: toColor(groundColor) },
      ...(heightmap && heightmapUniforms(heightmap)),
      ...uniformsFrom(parameters),
      ...uniforms,
    },
    defines: { ...(heightmap && { USE_HEIGHTMAP: '' }), ...defines },
  })
}

function airUniforms({ visuals, world }: CityConfig, edgeFadeWidth: number): Uniforms {
  const { groundFogStrength, groundFogHeight, groundLevel } = visuals.fog
  const { min_x, max_x, min_z, max_z } = world.bounds
  return {
    groundFogStrength: { value: groundFogStrength || 0 },
    groundFogHeight: { value: groundFogHeight || 30 },
    groundLevel: { value: groundLevel ?? -150 },
    farFadeStart: { value: 2150 },
    farFadeEnd: { value: 2750 },
    worldEdgeMin: { value: new Vector2(min_x, min_z) },
    worldEdgeMax: { value: new Vector2(max_x, max_z) },
    edgeFadeWidth: { value: edgeFadeWidth },
  }
}

export const FLAT: Heightmap = { texture: null, bounds: { min_x: 0, max_x: 1, min_z: 0, max_z: 1 }, tileOffset: {} }

export function heightmapUniforms(heightmap: Heightmap): Uniforms {
  const uniforms = {
    heightmapTexture: { value: null },
    heightmapBounds: { value: new Vector4() },
    tileOffset: { value: new Vector2() },
    displacementIntensity: { value: 1 },
  }
  writeHeightmap(uniforms, heightmap)
  return uniforms
}

export function writeHeightmap(uniforms: Uniforms, { texture, bounds, tileOffset }: Heightmap): void {
  const { min_x, max_x, min_z, max_z } = bounds
  uniforms.heightmapTexture.value = texture
  uniforms.heightmapBounds?.value.set(min_x, max_x, min_z, max_z)
  uniforms.tileOffset?.value.set(tileOffset.x ?? 0, tileOffset.z ?? 0)
}

/** Copies of numbers and colours under the names that the shader has for them. */
export function uniformsFrom(values: Record<string, number | Rgb | Texture>): Uniforms {
  const wrap = (value: number | Rgb | Texture) => (typeof value === 'object' && 'r' in value ? toColor(value) : value)
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value: wrap(value) }]))
}
