import type { BufferGeometry, Object3D } from 'three'
import { DRACOLoader } from 'three/addons/loaders/DRACOLoader.js'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { isMesh } from '@/core/threeKinds'
import { desktopShell } from '@/host/desktopShell'
import { TITLE_TILE } from './titleTile'

/** The one file without which there is no scene. Rejects when it does not come. */
export async function loadCity(): Promise<Object3D> {
  const shell = desktopShell()
  shell?.reportStartupMilestone?.('menu-cityscape-load-start')
  try {
    return await loadTiles((load) => load(TITLE_TILE))
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    shell?.reportRendererError?.('menu-cityscape-load-failed', { message })
    throw error
  }
}

/** `work` loads tiles by their paths in the asset tree: one or many, with one decoder. */
export async function loadTiles<Tiles>(
  work: (load: (path: string) => Promise<Object3D>) => Promise<Tiles>,
): Promise<Tiles> {
  const draco = new DRACOLoader().setDecoderPath('./draco/')
  const loader = new GLTFLoader().setDRACOLoader(draco)
  try {
    return await work(async (path) => (await loader.loadAsync(`./${path}`)).scene)
  } finally {
    draco.dispose()
  }
}

/** Null, and a warning: the scene does without it. */
export async function loadModel(name: string): Promise<Object3D | null> {
  try {
    const { scene } = await new GLTFLoader().loadAsync(`./models/${name}.glb`)
    return scene
  } catch (error) {
    console.warn(`Failed to load ${name}:`, error)
    return null
  }
}

/** The shape of a model that is one mesh, as it stands. */
export function shapeOf(model: Object3D | null): BufferGeometry | null {
  const mesh = model?.getObjectByProperty('isMesh', true)
  if (!mesh || !isMesh(mesh)) return null
  mesh.updateMatrix()
  return mesh.geometry.applyMatrix4(mesh.matrix)
}
