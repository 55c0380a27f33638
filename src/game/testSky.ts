import { createPinia, setActivePinia } from 'pinia'
import { PerspectiveCamera, Scene, Vector3 } from 'three'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import { useGameStore } from '@/state/store'
import { Flock } from './pigeons/Flock'
import { MaterialManager } from './pigeons/MaterialManager'
import { PigeonManager } from './pigeons/PigeonManager'
import { GridSectionManager } from './sections/GridSectionManager'

/** Creates a store, the pigeons of a city and their grid sections, without a renderer. */
export function startSky({ isMultiplayer = false, gameMode = 'soulmate' as 'soulmate' | 'findEachOther' } = {}) {
  setActivePinia(createPinia())
  const store = useGameStore()
  store.initializeWorldConfig()
  const bird = { position: new Vector3(3050, 100, 3050) }
  const options = { store, allActivePigeons: [], isMultiplayer, gameMode }
  const camera = new PerspectiveCamera()
  const pigeons = new PigeonManager({
    ...options,
    camera,
    ground: { getTerrainHeightAt: () => 0 },
    activeHtmlTexts: [],
  })
  const sections = new GridSectionManager({
    ...options,
    playerManager: { playerObject: bird as PlayerObject },
    createPigeonsForGridSectionCallback: (gx, gz) => pigeons.createPigeonsForGridSection(gx, gz),
    createSoulmateCallback: (gx, gz) => pigeons.createSoulmatePigeon(gx, gz),
  })
  pigeons.gridSectionManager = sections
  const flock = new Flock(new Scene(), null, new MaterialManager().material, pigeons.sceneSettings)
  return { store, bird, camera, pigeons, sections, flock }
}
