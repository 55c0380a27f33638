import { onMounted } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { gameEvents } from '@/core/EventBus'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import { NetworkAuthority } from '@/net/NetworkAuthority'
import type { Landmark } from '@/world/labels/LabelledPlaces'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'
import { RemotePlayerManager } from '../remotePlayers/RemotePlayerManager'
import type { GridSection } from '../sections/GridSectionManager'

type Surroundings = Pick<GameWorld, 'scene' | 'camera' | 'models'>

export interface Multiplayer {
  /** Those who show the others, in a game that has any. */
  addOthers(surroundings: Surroundings): Pick<GameWorld, 'networkManager' | 'remotePlayerManager'>
  /** Everybody discovers it when the host answers. False: nobody hears this player now. */
  tellLandmark(landmark: Landmark): boolean
  /** The world is there: it hears what has happened so far. */
  join(world: GameWorld): void
  /** Once a frame, paused or not: the others fly on, and want to see this player. */
  update(world: GameWorld, dt: number): void
}

/** The game and its session: what the others do is seen here, and what happens here is seen by them. */
export function useMultiplayer(game: GameContext): Multiplayer {
  const { store, view, options, disposables } = game
  const session = options.networkManager
  let authority: NetworkAuthority<GridSection> | null = null

  /** Only while fewer pigeons are seen to be hit than have been: those who came with the section count as well. */
  function applyLiveHit(section: GridSection, place: Parameters<typeof game.cooing.applyLiveHit>[1]) {
    const shown = section.pigeons.filter(({ userData }) => userData.isHit && !userData.isSoulmate).length
    const [pigeon] = section.pigeons
    const known = pigeon && store.gridHitData.get(pigeon.userData.gridKey)
    if (known && shown < known.pigeonsHit) game.cooing.applyLiveHit(section, place)
  }

  function followSession() {
    if (!session) return
    session.onError = (error) => console.warn('[Together]', error.message)
    session.onHostMigrating = () => {
      view.isReconnecting = true
    }
    session.onHostMigrated = () => {
      view.isReconnecting = false
      // What the old host has not answered any more is to be discovered again.
      game.world?.cityGrid.streetLabels?.syncDiscoveredLandmarks(store.discoveredLandmarks)
    }
    session.onDisconnected = (reason) => {
      view.isReconnecting = false
      if (reason !== 'normal') options.goToMainMenu()
    }
    disposables.onDispose(() => {
      session.onError = session.onHostMigrating = session.onHostMigrated = session.onDisconnected = null
    })
  }

  /**
   * Tells the others where they see this player's bird, over a city that its dive has not raised. Here a perched bird stays
   * in the air; for them it sits on its roof.
   */
  function tellPose({ playerManager, cityGrid }: GameWorld, { position, rotation }: PlayerObject) {
    const { place } = game.perch
    const { x, z } = place ?? position
    const alt = place ? place.y - position.y : playerManager.getMouseHeightOffset() - cityGrid._swoopOffset
    authority?.sendPosition(x, position.y, z, rotation.y, view.isPerched, alt)
  }

  onMounted(() => {
    followSession()
    if (!options.isMultiplayer) return
    gameEvents.on('landmarkDiscoveredRemote', ({ osmRef, name, position, isLocalPlayer }) =>
      game.discoveries.applyLandmarkDiscovery({ osmRef, name }, position, isLocalPlayer),
    )
  })

  return {
    addOthers({ scene, camera, models }) {
      if (!session) return {}
      const options = { camera, model: models.player, enableTrails: !isMobile() }
      return { networkManager: session, remotePlayerManager: disposables.keep(new RemotePlayerManager(scene, options)) }
    },

    tellLandmark({ osmRef, name, worldPosition }) {
      if (!session?.isConnected || !osmRef) return false
      session.sendLandmarkDiscovered(osmRef, name, worldPosition)
      return true
    },

    join({ gridSectionManager, playerManager }) {
      if (!session) return
      const origin = { x: 0, y: 0, z: 0 }
      const ours = new NetworkAuthority<GridSection>(store, session, {
        getLocalPlayerPosition: () => playerManager.playerObject?.position ?? origin,
        getGridSections: () => gridSectionManager.getGridSections(),
        applyLiveHit,
      })
      authority = disposables.keep(ours)
      session.flushPendingEvents()
      gridSectionManager.requestRecentHitsCallback = (keys) => ours.requestRecentHits(keys)
      ours.requestRecentHits([...gridSectionManager.getGridSections().keys()])
    },

    update(world, dt) {
      const { remotePlayerManager: others, playerManager, cityGrid } = world
      if (!others) return
      if (playerManager.playerObject) tellPose(world, playerManager.playerObject)
      others.citySwoopOffset = cityGrid._swoopOffset
      others.update(dt)
    },
  }
}
