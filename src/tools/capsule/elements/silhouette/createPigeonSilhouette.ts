/*
 * Loads the posed bird and its feather texture independently, and joins them in whichever order
 * they arrive. Every refresh requests what the parameters need and then applies them to the bird
 * that is present, if there is one. The poster lists the group only while it holds a bird.
 */
import { Group, type PerspectiveCamera, SRGBColorSpace, type Texture, TextureLoader } from 'three'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../../params/capsuleParams'
import type { Poster } from '../Poster'
import { addressOf, readModelFile } from './modelFiles'
import { PosedPigeon } from './PosedPigeon'

const FEATHERS = './models/Dove_di.png'

/**
 * Creates the large posed bird in the foreground. Its model is loaded when a look first shows it, and replaced when a
 * look needs another one.
 */
export function createPigeonSilhouette(params: CapsuleParams, _camera: PerspectiveCamera, poster: Poster): Scenery {
  const object = new Group()
  let pigeon: PosedPigeon | undefined
  let feathers: Texture | null = null

  function clearPigeonSilhouetteModel(): void {
    pigeon?.dispose()
    pigeon = undefined
    poster.pigeonSilhouette = []
  }

  const bird = poster.resources.add('pigeon silhouette', async (address: string, signal) => {
    clearPigeonSilhouetteModel()
    // The request may be cancelled during the wait, so a model that arrives too late must not be
    // shown.
    const model = await readModelFile(address)
    if (signal.aborted) return
    pigeon = new PosedPigeon(model, params)
    // If the texture came first, the new bird gets it here. Otherwise it starts with null, and the
    // texture's own loader updates it later.
    pigeon.updatePigeonSilhouette(feathers)
    object.add(pigeon.object)
    poster.pigeonSilhouette = [object]
  })

  const plumage = poster.resources.add('feathers', async (address: string, signal) => {
    const texture = await new TextureLoader().loadAsync(address)
    if (signal.aborted) return
    feathers = texture
    // Texture coordinates in glTF models start at the top, while three.js flips images by default.
    feathers.flipY = false
    feathers.colorSpace = SRGBColorSpace
    feathers.anisotropy = 8
    pigeon?.updatePigeonSilhouette(feathers)
  })

  return {
    object,
    refresh() {
      object.visible = params.showPigeonSilhouette
      bird.request(params.showPigeonSilhouette && addressOf(params.pigeonSilhouetteModel))
      plumage.request(params.showPigeonSilhouette && params.pigeonSilhouetteVtuberLook && FEATHERS)
      pigeon?.updatePigeonSilhouette(feathers)
    },
    dispose() {
      clearPigeonSilhouetteModel()
      feathers?.dispose()
    },
  }
}
