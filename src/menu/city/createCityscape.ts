import { type BufferGeometry, Color, type Mesh, type Object3D, ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import { mix } from '@/core/maths'
import { isMesh } from '@/core/threeKinds'
import '@/render/city/chunks'
import type { MenuParams } from '../params'
import type { Scenery, Turn } from '../scenery'
import { assignBuildingTops } from './buildingTops'
import cityscape from './cityscape.frag.glsl?raw'
import vertexShader from './cityscape.vert.glsl?raw'
import { createCityUniforms, readCityParams } from './cityUniforms'
import { dressBuilding } from './dressBuilding'
import facade from './facade.glsl?raw'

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
 * A tile of a city, far away and with its lower side to the viewer: dark streets below, tops that glow up and fade, and
 * windows that light up and go dark.
 */
export async function createCityscape(tile: Object3D, params: MenuParams, turn: Turn): Promise<Cityscape> {
  const mine = new Belongings()
  const uniforms = createUniforms()
  const fragmentShader = facade + cityscape
  const material = mine.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader }))
  const meshes: Mesh[] = []
  tile.traverse((object) => {
    if (isMesh(object)) meshes.push(object)
  })
  const isTurned = meshes.some(({ geometry }) => hasTowerInFront(geometry))
  for (const mesh of meshes) {
    await turn()
    if (isTurned) turnRound(mesh.geometry)
    assignBuildingTops(mine.keep(mesh.geometry))
    dressBuilding(mesh, material, uniforms)
  }

  const tipColor = new Color()
  let phase = 0

  function refresh(): void {
    tile.position.set(params.cityscapeX, params.cityscapeY, params.cityscapeZ)
    tile.rotation.y = params.cityscapeRotation
    tile.scale.setScalar(params.cityscapeScale)
    tipColor.set(params.cityscapeTipColor)
    readCityParams(uniforms, params)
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

const createUniforms = () => ({
  ...createCityUniforms(),
  time: { value: 0 },
  windowMaxHeight: { value: 0 },
  windowTopPadding: { value: 0 },
  windowExcludeMinX: { value: 0 },
  windowExcludeMaxX: { value: 0 },
  windowExcludeMinZ: { value: 0 },
  windowExcludeMaxZ: { value: 0 },
})
