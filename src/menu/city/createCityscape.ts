import { type BufferGeometry, Color, type Mesh, type Object3D, ShaderMaterial, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { mix } from '@/core/maths'
import { isMesh } from '@/core/threeKinds'
import '@/render/city/chunks'
import type { MenuParams } from '../params'
import type { Scenery, Turn } from '../scenery'
import { assignBuildingTops } from './buildingTops'
import fragmentShader from './cityscape.frag.glsl?raw'
import vertexShader from './cityscape.vert.glsl?raw'

/** Radians a second. */
const PULSE_SPEED = 0.15
const DIMMEST = 0.5
const BRIGHTEST = 1.2
/** What lies farther in the west of the tile stands close to the viewer, and should be low. */
const FRONT = -680
const LOW = 75

export interface Cityscape extends Scenery {
  /** Draw nothing but the light of lit windows. */
  glowOnly(isOn: boolean): void
}

/**
 * A tile of a city, far away and with its lower side to the viewer: dark streets below, tops that glow up and fade, and windows that light up
 * and go dark.
 */
export async function createCityscape(tile: Object3D, params: MenuParams, turn: Turn): Promise<Cityscape> {
  const mine = new Belongings()
  const uniforms = createUniforms()
  const material = mine.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader, precision: 'highp' }))
  const meshes: Mesh[] = []
  tile.traverse((object) => {
    if (isMesh(object)) meshes.push(object)
  })
  const isTurned = meshes.some(({ geometry }) => hasTowerInFront(geometry))
  let [lowest, highest] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const mesh of meshes) {
    await turn()
    const { geometry } = mesh
    for (const name of Object.keys(geometry.attributes))
      if (name !== 'position' && name !== 'normal') geometry.deleteAttribute(name) // the graphics card need not have them
    if (isTurned) turnRound(geometry)
    assignBuildingTops(mine.keep(geometry))
    geometry.computeBoundingBox()
    lowest = Math.min(lowest, geometry.boundingBox?.min.y ?? lowest)
    highest = Math.max(highest, geometry.boundingBox?.max.y ?? highest)
    mesh.material = material
    mesh.renderOrder = -1
  }
  uniforms.heightMin.value = lowest
  uniforms.heightMax.value = highest

  const tipColor = new Color()
  let phase = 0

  function refresh(): void {
    tile.position.set(params.cityscapeX, params.cityscapeY, params.cityscapeZ)
    tile.rotation.y = params.cityscapeRotation
    tile.scale.setScalar(params.cityscapeScale)
    tipColor.set(params.cityscapeTipColor)
    takeOver(uniforms, params)
  }
  refresh()
  uniforms.windowMaxHeight.value = 1 // until somebody changes the scene, towers are lit to their tops

  return {
    object: tile,
    update(time, dt) {
      phase += dt * PULSE_SPEED
      uniforms.tipColor.value.copy(tipColor).multiplyScalar(mix(DIMMEST, BRIGHTEST, (Math.sin(phase) + 1) / 2))
      uniforms.time.value = time
    },
    refresh,
    glowOnly(isOn) {
      uniforms.bloomMode.value = isOn
    },
    dispose: () => mine.dispose(),
  }
}

/** Towers on the side towards the viewer would hide the sky. Lengths are metres. */
function hasTowerInFront({ attributes: { position } }: BufferGeometry): boolean {
  for (let i = 0; i < position.count; i++) if (position.getX(i) < FRONT && position.getY(i) > LOW) return true
  return false
}

function turnRound({ attributes: { position, normal } }: BufferGeometry): void {
  for (const at of [position, normal]) {
    for (let i = 0; i < at.count; i++) at.setXYZ(i, -at.getX(i), at.getY(i), -at.getZ(i))
  }
}

/** Those that parameters have the same names for are read from there. */
const createUniforms = () => ({
  heightMin: { value: 0 },
  heightMax: { value: 1 },
  time: { value: 0 },
  bloomMode: { value: false },
  baseColor: { value: new Color() },
  tipColor: { value: new Color() },
  opacity: { value: 1 },
  gradientPower: { value: 1 },
  variation: { value: 0 },
  specularStrength: { value: 0 },
  rimStrength: { value: 0 },
  sunDir: { value: new Vector3() },
  skyTop: { value: new Color() },
  skyMid: { value: new Color() },
  skyBottom: { value: new Color() },
  windowWarmColor: { value: new Color() },
  windowsEnabled: { value: true },
  windowScale: { value: 0 },
  windowSize: { value: 0 },
  windowAspect: { value: 0 },
  windowOpacity: { value: 0 },
  windowShininess: { value: 0 },
  windowReflectivity: { value: 0 },
  windowCoverage: { value: 0 },
  windowWarmth: { value: 0 },
  windowWarmIntensity: { value: 0 },
  windowMaxHeight: { value: 0 },
  windowTopPadding: { value: 0 },
  windowExcludeMinX: { value: 0 },
  windowExcludeMaxX: { value: 0 },
  windowExcludeMinZ: { value: 0 },
  windowExcludeMaxZ: { value: 0 },
})

function takeOver(uniforms: ReturnType<typeof createUniforms>, params: MenuParams): void {
  uniforms.baseColor.value.set(params.cityscapeColor)
  uniforms.opacity.value = params.cityscapeOpacity
  uniforms.gradientPower.value = params.cityscapeGradientPower
  uniforms.variation.value = Math.max(0, params.cityscapeVariation)
  uniforms.specularStrength.value = params.cityscapeSpecular
  uniforms.rimStrength.value = params.cityscapeRim
  uniforms.sunDir.value.set(params.cityscapeSunX, params.cityscapeSunY, params.cityscapeSunZ).normalize()
  uniforms.skyTop.value.set(params.skyTopColor)
  uniforms.skyMid.value.set(params.skyMidColor)
  uniforms.skyBottom.value.set(params.skyBottomColor)
  uniforms.windowWarmColor.value.set(params.windowWarmColor)
  for (const [name, uniform] of Object.entries(uniforms)) {
    const own = params[name as keyof MenuParams]
    if (typeof own === 'number' || typeof own === 'boolean') uniform.value = own
  }
}
