import type { Object3D } from 'three'
import { fileAddress } from '@/core/fileAddress'
import { withModelLoader } from '@/render/models'
import type { CapsuleParams } from '../../params/capsuleParams'

/** Model files that were read since the page was opened, by address, so that no file is read twice. */
const files = new Map<string, Promise<ArrayBuffer>>()
/** Addresses of files that the user has chosen, by the path of the game's model that they replace. */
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

/** Lets the user choose a model from their disk. Readers of the parameters have to be notified afterwards. */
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

/**
 * Replaces the game's model of the same name by a file, as long as the page is open. A file that can't be read changes
 * nothing.
 */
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
