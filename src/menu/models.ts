import type { Object3D } from 'three'
import { desktopShell } from '@/host/desktopShell'
import { readModel } from '@/render/models'
import { TITLE_TILE } from './titleTile'

/** The one file without which there is no scene. Rejects when it does not come. */
export async function loadCity(): Promise<Object3D> {
  const shell = desktopShell()
  shell?.reportStartupMilestone?.('menu-cityscape-load-start')
  try {
    const { scene } = await readModel(`./${TITLE_TILE}`)
    return scene
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    shell?.reportRendererError?.('menu-cityscape-load-failed', { message })
    throw error
  }
}

/** Null, and a warning: the scene does without it. */
export async function loadModel(name: string): Promise<Object3D | null> {
  try {
    const { scene } = await readModel(`./models/${name}.glb`)
    return scene
  } catch (error) {
    console.warn(`Failed to load ${name}:`, error)
    return null
  }
}
