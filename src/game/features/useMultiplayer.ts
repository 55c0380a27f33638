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
  /** Creates what shows the other players; nothing in a game played alone. */
  addOthers(surroundings: Surroundings): Pick<GameWorld, 'networkManager' | 'remotePlayerManager'>
  /** Reports a landmark to the host, whose answer discovers it for everybody. False if it can't be sent now. */
  tellLandmark(landmark: Landmark): boolean
  /** Connects a new world with the session, and asks for what has happened so far. */
  join(world: GameWorld): void
  /** Call once per frame, even while paused: moves the other players and reports this player's position. */
  update(world: GameWorld, dt: number): void
}

/** Connects the game with its multiplayer session: shows what other players do, and reports what this one does. */
export function useMultiplayer(game: GameContext): Multiplayer {
  const { store, view, options, disposables } = game
  const session = options.networkManager
  let authority: NetworkAuthority<GridSection> | null = null

  /** Shows another player's hit, unless the section shows all its hits already: it may have been created with it. */
  function applyLiveHit(section: GridSection, place: Parameters<typeof game.cooing.applyLiveHit>[1]) {
    const shown = section.pigeons.filter(({ userData }) => userData.isHit && !userData.isSoulmate).length
    const [pigeon] = section.pigeons
    const known = pigeon && store.gridHitData.get(pigeon.userData.gridKey)
    if (known && shown < known.pigeonsHit) game.cooing.applyLiveHit(section, place)
  }

  function followSession() {
    if (!session) return
    view.roomCode = session.roomId
    session.onError = (error) => console.warn('[Together]', error.message)
    session.onHostMigrating = () => {
      view.isReconnecting = true
    }
    session.onHostMigrated = () => {
      view.isReconnecting = false
      view.roomCode = session.roomId
      // Landmarks whose report the old host didn't answer can be discovered again.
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
   * Reports where other players see this player's bird, relative to a city that no dive has raised. A perched bird is
   * reported on its roof, although it stays in the air in this game.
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
