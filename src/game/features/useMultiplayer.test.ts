import { Object3D } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import { gameEvents } from '@/core/EventBus'
import { mountGame, stubWorld } from '../testGame'

vi.mock('@/state/audio/AudioManager')
vi.mock('../loadModels', () => ({ loadModels: () => new Promise(() => {}) })) // no world is built

afterEach(() => {
  gameEvents.clear()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function playWithOthers(parts: object) {
  const session = {
    isConnected: true,
    playerId: 'me',
    sendLandmarkDiscovered: vi.fn(),
    sendPosition: vi.fn(),
    requestRecentHits() {},
    flushPendingEvents() {},
  }
  const world = stubWorld(parts)
  const { game } = mountGame({ networkManager: session as never }, world)
  game.entry.enterPlay()
  game.view.areaNotificationsEnabled = true
  return { game, world, session }
}

test('a landmark is discovered when the host says so, and reported again if the connection was down', () => {
  const labels = {
    discoveredLandmarkNames: new Set(),
    syncDiscoveredLandmarks: vi.fn(),
    onAreaChange() {},
    onLandmarkDiscovered: vi.fn(),
  }
  const { game, session } = playWithOthers({ cityGrid: stubWorld({ streetLabels: labels }) })
  game.discoveries.follow(labels as never)
  const [[pass]] = labels.onLandmarkDiscovered.mock.calls
  const landmark = { osmRef: 'way/1', name: 'Dome', worldPosition: { x: 1, z: 2 } }
  session.isConnected = false
  expect(pass(landmark)).toBe(false)
  expect(session.sendLandmarkDiscovered).not.toHaveBeenCalled()
  session.isConnected = true
  expect(pass(landmark)).not.toBe(false)
  expect(session.sendLandmarkDiscovered).toHaveBeenCalledOnce()
  expect(game.view.activeLandmarks).toEqual([])
  game.options.networkManager?.onHostMigrated?.()
  expect(labels.syncDiscoveredLandmarks).toHaveBeenLastCalledWith(new Set())

  const { osmRef, name, worldPosition: position } = landmark
  gameEvents.emit('landmarkDiscoveredRemote', { osmRef, name, position, playerId: 'me', isLocalPlayer: true })
  expect(game.view).toMatchObject({ activeLandmarks: [{ osmRef }], celebrations: 1 })
})

test('other players see a perched bird on its roof, however high its dive has raised the city', () => {
  const playerObject = new Object3D()
  playerObject.position.y = 100
  const { game, world, session } = playWithOthers({
    playerManager: stubWorld({
      playerObject,
      _landingCandidate: { x: 0, z: 160, roofY: 130, ry: 40, r: 16, roofId: '1_2_3' },
      getMouseHeightOffset: () => -5,
    }),
    cityGrid: stubWorld({ _swoopOffset: 90, findRoofEdge: () => ({ x: 3, z: 170, roofY: 130 }) }),
    gridSectionManager: stubWorld({ getGridSections: () => new Map() }),
    remotePlayerManager: stubWorld({}),
  })
  game.multiplayer.join(world)
  const seen = () => {
    vi.advanceTimersByTime(60)
    game.multiplayer.update(world, 0.06)
    const [x, y, z, , isLanded, alt] = session.sendPosition.mock.lastCall ?? []
    return [isLanded, x, y + alt, z]
  }
  expect(seen()).toEqual([false, 0, 5, 0])
  game.perch.handleLandAction()
  expect(seen()).toEqual([true, 3, 40, 170])
  game.perch.handleLandAction()
  expect(seen()).toEqual([false, 0, 5, 0])
})
