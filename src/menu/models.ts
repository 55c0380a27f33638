import type { Object3D } from 'three'
import { desktopShell } from '@/host/desktopShell'
import { readModel, withModelLoader } from '@/render/models'
import { TITLE_TILE } from './titleTile'

/** Loads the city of the title scene. Rejects if that fails, because there is no scene without the city. */
export async function loadCity(): Promise<Object3D> {
  const shell = desktopShell()
  shell?.reportStartupMilestone?.('menu-cityscape-load-start')
  try {
    const { scene } = await withModelLoader((loader) => {
      loader.dracoLoader?.preload() // the decoder comes with the file
      return loader.loadAsync(`./${TITLE_TILE}`)
    })
    return scene
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    shell?.reportRendererError?.('menu-cityscape-load-failed', { message })
    throw error
  }
}

/** Loads a model that the title scene can do without. If that fails, it warns and returns null. */
export async function loadModel(name: string): Promise<Object3D | null> {
  try {
    const { scene } = await readModel(`./models/${name}.glb`)
    return scene
  } catch (error) {
    console.warn(`Failed to load ${name}:`, error)
    return null
  }
}
