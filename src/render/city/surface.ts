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
import { cityManager } from '@/core/CityManager'
import type { CityConfig } from '@/core/cities/types'
import type { Rgb } from '@/core/cities/values'
import './chunks'
import { declareParameters } from './parameters'

export type Uniforms = Record<string, IUniform>

/** Small textures that make surfaces uneven. Only their red channel is used. */
export interface SurfaceTextures {
  aoTexture: Texture
  gradientTexture: Texture
  noiseTexture: Texture
}

/** Heights of the ground under one tile. The texture's red channel holds metres. */
export interface Heightmap {
  texture: Texture | null
  /** The area that the texture covers, relative to the tile's centre. */
  bounds: { min_x: number; max_x: number; min_z: number; max_z: number }
  /** World position of the tile's centre. */
  tileOffset: Partial<{ x: number; z: number }>
}

/** What the material of a surface is created from. */
export interface SurfaceSource {
  readonly city: CityConfig
  readonly textures: SurfaceTextures
  readonly heightmap: Heightmap | null
}

/** Converts a colour without changing its colour space. Tints may exceed 1. */
export const toColor = ({ r, g, b }: Rgb) => new Color(r, g, b)

interface SurfaceParts extends ShaderMaterialParameters {
  fragmentShader: string
  /** Uniforms with their values. They are declared automatically in the fragment shader. */
  parameters?: Record<string, number | Rgb>
}

/** Creates a material that gets the city's light and fog. */
export function createSurface(
  { city, heightmap }: SurfaceSource,
  { parameters = {}, fragmentShader, uniforms, defines, ...settings }: SurfaceParts,
): ShaderMaterial {
  const { skyColor, groundColor } = city.visuals.lighting
  return new ShaderMaterial({
    fog: true,
    ...settings,
    fragmentShader: declareParameters(parameters, fragmentShader) + fragmentShader,
    uniforms: {
      ...UniformsUtils.clone(UniformsLib.fog), // the renderer updates these
      ...airUniforms(city),
      skyColor: { value: toColor(skyColor) },
      groundColor: { value: toColor(groundColor) },
      ...(heightmap && heightmapUniforms(heightmap)),
      ...uniformsFrom(parameters),
      ...uniforms,
    },
    defines: { ...(heightmap && { USE_HEIGHTMAP: '' }), ...defines },
  })
}

function airUniforms(city: CityConfig): Uniforms {
  const { groundFogStrength, groundFogHeight, groundLevel } = city.visuals.fog
  return {
    groundFogStrength: { value: groundFogStrength || 0 },
    groundFogHeight: { value: groundFogHeight || 30 },
    groundLevel: { value: groundLevel ?? -150 },
    farFadeStart: { value: 2150 },
    farFadeEnd: { value: 2750 },
    ...worldEdgeUniforms(city),
  }
}

/** The uniforms of `#include <city/worldEdge>`, for the current city unless another one is given. */
export const worldEdgeUniforms = ({ visuals, world: { bounds } }: CityConfig = cityManager.getCurrentConfig()) => ({
  worldEdgeMin: { value: new Vector2(bounds.min_x, bounds.min_z) },
  worldEdgeMax: { value: new Vector2(bounds.max_x, bounds.max_z) },
  edgeFadeWidth: { value: visuals.fog.edgeFadeWidth ?? 500 },
})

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

/** Uniforms with copies of the given numbers and colours; textures are shared. */
export function uniformsFrom(values: Record<string, number | Rgb | Texture>): Uniforms {
  const wrap = (value: number | Rgb | Texture) => (typeof value === 'object' && 'r' in value ? toColor(value) : value)
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value: wrap(value) }]))
}
