import type { Object3D } from 'three'
import { fileAddress } from '@/core/fileAddress'
import { withModelLoader } from '@/render/models'
import type { CapsuleParams } from '../../params/capsuleParams'

/** What was read since the page opened, by address: looks come and go, and no file is read twice. */
const files = new Map<string, Promise<ArrayBuffer>>()
/** Files from somebody's disk, by the path that they have among the game's own. */
const picked = new Map<string, string>()

export const addressOf = (path: string): string => picked.get(path) ?? path

export async function readModelFile(address: string): Promise<Object3D> {
  const file = files.get(address) ?? fetchFile(address)
  files.set(address, file)
  try {
    const bytes = await file
    const { scene } = await withModelLoader((loader) => loader.parseAsync(bytes, './models/'))
    return scene
  } catch (error) {
    files.delete(address)
    throw error
  }
}

/** Lets somebody choose a model from their disk. Whoever follows the parameters must hear of it then. */
export function pickPigeonSilhouetteModel(params: CapsuleParams): Promise<void> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: '.glb' })
  return new Promise((resolve) => {
    input.oncancel = () => resolve()
    input.onchange = async () => {
      const [file] = input.files as FileList
      const url = URL.createObjectURL(file)
      await swapPigeonSilhouetteModel(params, url, file.name)
      URL.revokeObjectURL(url)
      resolve()
    }
    input.click()
  })
}

/** From now on the file stands for the one of its name among the game's own. A bad one changes nothing. */
export async function swapPigeonSilhouetteModel(params: CapsuleParams, url: string, name: string): Promise<void> {
  try {
    await readModelFile(url)
    const path = name ? `./models/${name}` : url
    picked.set(path, url)
    params.pigeonSilhouetteModel = path
  } catch (error) {
    console.error('Failed to swap pigeon silhouette model:', error)
  }
}

async function fetchFile(address: string): Promise<ArrayBuffer> {
  const answer = await fetch(fileAddress(address))
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`)
  return answer.arrayBuffer()
}
