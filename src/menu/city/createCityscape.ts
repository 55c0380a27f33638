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

/** How fast the tops of the city glow up and fade, radians per second. */
const PULSE_SPEED = 0.15
const DIMMEST = 0.5
const BRIGHTEST = 1.2
/** West of this x in the tile, buildings stand close to the viewer. Metres. */
const FRONT = -680
/** Height that buildings close to the viewer should not exceed. Metres. */
const LOW = 75

export interface Cityscape extends Scenery {
  /** Switches to a picture of nothing but the light of lit windows, or back. */
  glowOnly(isOn: boolean): void
}

/**
 * Makes the city in the distance from a tile, whose side with the lower buildings faces the viewer. Its streets are
 * dark, its tops glow up and fade, and its windows light up and go dark.
 */
export async function createCityscape(tile: Object3D, params: MenuParams, turn: Turn): Promise<Cityscape> {
  const disposables = new Belongings()
  const uniforms = createUniforms()
  const fragmentShader = facade + cityscape
  const material = disposables.keep(new ShaderMaterial({ uniforms, vertexShader, fragmentShader }))
  const meshes: Mesh[] = []
  tile.traverse((object) => {
    if (isMesh(object)) meshes.push(object)
  })
  const isTurned = meshes.some(({ geometry }) => hasTowerInFront(geometry))
  for (const mesh of meshes) {
    await turn()
    if (isTurned) turnRound(mesh.geometry)
    assignBuildingTops(disposables.keep(mesh.geometry))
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
  uniforms.windowMaxHeight.value = 1 // towers are lit to their tops until `refresh` is called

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
    dispose: () => disposables.dispose(),
  }
}

/** Whether the side towards the viewer has high buildings, which would hide the sky. */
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
