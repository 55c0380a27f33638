import type { CapsuleStage } from '../CapsuleStage'
import { moveAcrossScreen } from '../elements/moveAcrossScreen'
import { pickPigeonSilhouetteModel } from '../elements/silhouette/modelFiles'
import { exportTitleSign } from '../files/exportImage'
import { saveOrTell } from '../files/save'

/** Functions for the panel's buttons. */
export function createActions(stage: CapsuleStage) {
  const { params, readers, camera } = stage

  const move = (bird: 'flyingPigeon' | 'pigeonSilhouette', step: number) => () => {
    moveAcrossScreen(params, bird, camera, step)
    readers.notify(`${bird}X`) // the bird then reads all its parameters
  }

  return {
    sign1Export: () => saveOrTell(exportTitleSign(stage, 0)),
    sign2Export: () => saveOrTell(exportTitleSign(stage, 1)),

    pigeonSilhouetteLeft: move('pigeonSilhouette', -0.12),
    pigeonSilhouetteRight: move('pigeonSilhouette', 0.12),
    pigeonSilhouetteFarRight: move('pigeonSilhouette', 0.24),
    async swapPigeonSilhouette() {
      await pickPigeonSilhouetteModel(params)
      readers.notify('pigeonSilhouetteModel')
    },
    flyingPigeonLeft: move('flyingPigeon', -0.12),
    flyingPigeonRight: move('flyingPigeon', 0.12),
    flyingPigeonFarRight: move('flyingPigeon', 0.24),

    /** Copies the parameters to the clipboard, as text that can be pasted as a new look. */
    async copySettings() {
      try {
        await navigator.clipboard.writeText(JSON.stringify(params, null, 2))
      } catch {
        return // the browser doesn't allow it
      }
      alert('Settings copied to clipboard!')
    },
  }
}
