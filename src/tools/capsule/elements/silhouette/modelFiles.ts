import type { Object3D } from 'three'
import { DRACOLoader } from 'three/addons/loaders/DRACOLoader.js'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import type { CapsuleParams } from '../../params/capsuleParams'

export type ModelFile = Promise<ArrayBuffer>

/** What was read or picked since the page opened: looks come and go, and no file is read twice. */
const files = new Map<string, ModelFile>()

/** The same one as last time, unless that failed or another has taken its place. */
export function modelFile(path: string): ModelFile {
  const file = files.get(path) ?? fetchFile(path)
  files.set(path, file)
  return file
}

/** It is of no use: whoever wants it next reads it anew. */
export function forgetFile(file: ModelFile): void {
  for (const [path, known] of files) if (known === file) files.delete(path)
}

export async function readModel(file: ModelFile): Promise<Object3D> {
  const draco = new DRACOLoader().setDecoderPath('./draco/')
  try {
    const { scene } = await new GLTFLoader().setDRACOLoader(draco).parseAsync(await file, './models/')
    return scene
  } finally {
    draco.dispose()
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
    const file = fetchFile(url)
    await new GLTFLoader().parseAsync(await file, '')
    const path = name ? `./models/${name}` : url
    files.set(path, file)
    params.pigeonSilhouetteModel = path
  } catch (error) {
    console.error('Failed to swap pigeon silhouette model:', error)
  }
}

async function fetchFile(url: string): ModelFile {
  const answer = await fetch(url)
  if (!answer.ok) throw new Error(`${url}: ${answer.status}`)
  return answer.arrayBuffer()
}
