import { Group, type PerspectiveCamera, SRGBColorSpace, type Texture, TextureLoader } from 'three'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../../params/capsuleParams'
import type { Poster } from '../Poster'
import { forgetFile, type ModelFile, modelFile } from './modelFiles'
import { PosedPigeon } from './PosedPigeon'

const FEATHERS = './models/Dove_di.png'

/** The great bird in front. It is loaded when a look first shows it, and gives way to another when that is wanted. */
export function createPigeonSilhouette(params: CapsuleParams, _camera: PerspectiveCamera, poster: Poster): Scenery {
  const object = new Group()
  let pigeon: PosedPigeon | undefined
  let feathers: Promise<Texture | null> | undefined

  function clearPigeonSilhouetteModel(): void {
    pigeon?.dispose()
    pigeon = undefined
    poster.pigeonSilhouette = []
  }

  async function loadPigeonSilhouette(file: ModelFile): Promise<void> {
    clearPigeonSilhouetteModel()
    const next = new PosedPigeon(file, params, ensurePigeonSilhouetteTexture)
    pigeon = next
    try {
      await next.load()
      if (pigeon !== next) return // another one was wanted meanwhile
      object.add(next.object)
      poster.pigeonSilhouette = [object]
    } catch (error) {
      forgetFile(file)
      if (pigeon !== next) return
      console.error('Failed to load pigeon silhouette:', error)
      clearPigeonSilhouetteModel() // so that the next change tries it again
    }
  }

  /** Read once. Null, and a line in the log, when it can't be had. */
  function ensurePigeonSilhouetteTexture(): Promise<Texture | null> {
    feathers ??= loadFeathers().catch((error) => {
      console.error('Failed to load VTuber pigeon texture:', error)
      feathers = undefined
      return null
    })
    return feathers
  }

  return {
    object,
    refresh() {
      object.visible = params.showPigeonSilhouette
      const file = params.showPigeonSilhouette ? modelFile(params.pigeonSilhouetteModel) : pigeon?.file
      if (file && pigeon?.file !== file) void loadPigeonSilhouette(file)
      else pigeon?.updatePigeonSilhouette()
    },
    dispose() {
      clearPigeonSilhouetteModel()
      void feathers?.then((texture) => texture?.dispose())
    },
  }
}

async function loadFeathers(): Promise<Texture> {
  const texture = await new TextureLoader().loadAsync(FEATHERS)
  texture.flipY = false
  texture.colorSpace = SRGBColorSpace
  texture.anisotropy = 8
  return texture
}
