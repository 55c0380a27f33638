import type { GameContext } from '@/game/context'
import type { GameWorld } from '@/game/GameWorld'
import type { Pigeon } from '@/game/pigeons/Pigeon'

/** Shortcuts through a game, for the console's buttons and for the browser's own console. */
export function createHooks(game: GameContext, { pigeonManager, playerManager }: GameWorld) {
  const hooks = {
    /** Makes the next coo that hits a pigeon hit the soulmate instead. */
    debugNextHitIsSoulmate: false,

    debugSpawnSoulmateNearby() {
      const bird = playerManager.playerObject
      if (pigeonManager.chosenPigeon || !bird) return
      const { pointWidth, pointHeight } = game.store.worldConfig.grid
      const { x, z } = bird.position
      pigeonManager.createSoulmatePigeon(Math.floor(x / pointWidth), Math.floor(z / pointHeight))
    },

    debugTriggerSoulmateHit() {
      const soulmate = findSoulmate()
      if (soulmate) pigeonManager.handlePigeonHit(soulmate, soulmate.userData.gridKey)
    },

    debugDropFeatherClue: () => game.feather.triggerFeatherClue(),

    debugShowPostcard: () => game.dove.showPostcardCelebration(),

    debugCompleteDates() {
      for (const key of Object.keys(game.store.curatedLandmarks)) {
        game.store.discoverLandmark({ name: key, osmRef: key })
      }
      game.dove.checkDateCompletion()
    },
  }

  /** The soulmate, which is created nearby if there is none yet. Null when it has already been hit. */
  function findSoulmate(): Pigeon | null {
    hooks.debugSpawnSoulmateNearby()
    const soulmate = pigeonManager.chosenPigeon
    return soulmate?.userData.isHit ? null : soulmate
  }

  const hit = pigeonManager.handlePigeonHit
  pigeonManager.handlePigeonHit = (pigeon, gridKey) => {
    const soulmate = hooks.debugNextHitIsSoulmate ? findSoulmate() : null
    if (soulmate) hooks.debugNextHitIsSoulmate = false
    if (soulmate) hit.call(pigeonManager, soulmate, soulmate.userData.gridKey)
    else hit.call(pigeonManager, pigeon, gridKey)
  }
  return hooks
}
