import {
  CanvasTexture,
  Color,
  LinearFilter,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  PlaneGeometry,
  SRGBColorSpace,
} from 'three'
import type { DataCenterSignSite } from '../records'
import cityFog from './cityFog.glsl?raw'

/** Haze of a city. The density is for each metre. */
export interface FogSettings {
  color: Color
  density: number
  /** Uniforms of the GLSL code `city/worldEdge`. */
  worldEdge: Record<string, { value: unknown }>
}

const TEXT = 'DUNMERROW TECH'
const FONT = '900 160px Overpass, "Arial Black", "Arial Bold", Arial, sans-serif'

/** Distance from the edge of the roof to the letters, metres. */
const SIGN_MARGIN = 1.2
/** Greatest height of the sign, metres. */
const MAX_SIGN_DEPTH = 6
/** Distance from the edge of the roof to the middle of the bright strip, metres. */
const TRIM_MARGIN = 0.75
/** Width of the bright strip, metres. */
const TRIM_DEPTH = 0.55

/**
 * Makes the name of a campus, painted on a hall's roof and upright for a viewer beyond the edge. Null without a DOM,
 * and where the letters would be less than a metre tall.
 */
export async function buildRoofSign(site: DataCenterSignSite, fog: FogSettings | null): Promise<Mesh | null> {
  const text = await paintText()
  if (!text) return null
  const aspect = text.width / text.height
  const depth = Math.min(site.maxH, site.maxW / aspect, MAX_SIGN_DEPTH)
  if (depth < 1) return null
  const map = new CanvasTexture(text)
  map.colorSpace = SRGBColorSpace
  map.minFilter = LinearFilter
  map.generateMipmaps = false
  map.anisotropy = 8
  const sign = layOnRoof(site, aspect * depth, depth, paint({ name: 'proc_sign', map, opacity: 0.92 }, fog))
  sign.name = 'proc_roof_sign'
  const along = Math.max(0, (site.maxW - aspect * depth) / 2)
  const inwards = SIGN_MARGIN + depth / 2
  sign.position.set(
    site.x + site.inX * inwards + Math.cos(site.angle) * along,
    site.yTop + 0.12,
    site.z + site.inZ * inwards + Math.sin(site.angle) * along,
  )
  return sign
}

/** Makes a bright strip between the sign and the edge of the roof. Null on a roof less than 8 m wide. */
export function buildRoofTrim(site: DataCenterSignSite, fog: FogSettings | null): Mesh | null {
  if (site.maxW < 8) return null
  const cyan = new Color().setRGB(0, 0.8, 1, SRGBColorSpace)
  const trim = layOnRoof(site, site.maxW, TRIM_DEPTH, paint({ name: 'proc_dc_trim', color: cyan, opacity: 0.85 }, fog))
  trim.name = 'proc_roof_trim'
  trim.position.set(site.x + site.inX * TRIM_MARGIN, site.yTop + 0.1, site.z + site.inZ * TRIM_MARGIN)
  return trim
}

async function paintText(): Promise<HTMLCanvasElement | null> {
  const context = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d')
  if (!context) return null
  await document.fonts.load(FONT, TEXT).catch(() => {}) // without this font the next one of the list is used
  const setFont = () => {
    context.font = FONT
    context.letterSpacing = '44px'
  }
  const { canvas } = context
  setFont()
  canvas.width = Math.ceil(context.measureText(TEXT).width) + 48
  canvas.height = 208
  setFont() // resizing a canvas resets its font
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.fillStyle = '#eceef2'
  context.fillText(TEXT, canvas.width / 2, canvas.height / 2)
  return canvas
}

/**
 * A plane that lies on the roof. Its width runs along the hall, and its upper edge is the one further from the roof's
 * edge.
 */
function layOnRoof({ angle }: DataCenterSignSite, width: number, depth: number, material: MeshBasicMaterial): Mesh {
  const mesh = new Mesh(new PlaneGeometry(width, depth), material)
  mesh.rotation.set(-Math.PI / 2, 0, -angle)
  mesh.renderOrder = 2
  mesh.userData.keepOriginalMaterial = true
  return mesh
}

function paint(look: MeshBasicMaterialParameters, fog: FogSettings | null): MeshBasicMaterial {
  const material = new MeshBasicMaterial({
    ...look,
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  })
  if (fog) {
    material.onBeforeCompile = (shader) => {
      shader.uniforms.cityFogColor = { value: fog.color }
      shader.uniforms.cityFogDensity = { value: fog.density }
      Object.assign(shader.uniforms, fog.worldEdge)
      const place = '#include <fog_vertex>\nvPlace = (modelMatrix * vec4(position, 1.0)).xyz;'
      shader.vertexShader = `varying vec3 vPlace;\n${shader.vertexShader.replace('#include <fog_vertex>', place)}`
      const source = shader.fragmentShader.replace('#include <fog_fragment>', cityFog)
      const inputs = 'varying vec3 vPlace;\nuniform vec3 cityFogColor;\nuniform float cityFogDensity;'
      shader.fragmentShader = `#include <city/worldEdge>\n${inputs}\n${source}`
    }
  }
  return material
}
