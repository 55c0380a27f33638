import { Mesh, MeshBasicMaterial, Object3D } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import { gameEvents } from '@/core/EventBus'
import { mountGame, stubWorld } from '../testGame'

vi.mock('@/state/audio/AudioManager')
const device = vi.hoisted(() => ({ isPhone: false }))
vi.mock('@/core/device/DevicePerformance', async (original) => ({
  ...(await original<object>()),
  isMobile: () => device.isPhone,
}))

afterEach(() => {
  gameEvents.clear()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Mounts a game in a dive towards a roof. `is` records the state of all that is different on a roof. */
function dive(options?: Parameters<typeof mountGame>[0]) {
  const is: Record<string, unknown> = {}
  const note = (name: string) => (on: unknown) => {
    is[name] = on
  }
  const body = new Mesh(undefined, new MeshBasicMaterial())
  const playerObject = new Object3D().add(body)
  const roof = { x: 100, z: 0, roofY: 50, ry: -160, r: 16, roofId: '1_2_3' }
  const flight = {
    playerObject,
    _landingCandidate: roof as typeof roof | null,
    getLandingCandidate: () => flight._landingCandidate,
    cameraController: { snapToTarget() {}, setPerch: note('camera'), getPerchPitch: () => 0 },
    trailManager: { clear() {} },
    triggerWingClap: vi.fn(),
  }
  const parts = {
    playerManager: flight,
    cityGrid: { findRoofEdge: () => ({ x: 100, z: 39, roofY: 50 }), setPerchFade: note('thinCity') },
    postProcessingManager: { setPerch: note('haze') },
    pickupManager: { setSeedsVisible: note('seeds') },
    planeTrails: { setActive: note('contrails') },
    soulmateDove: { setHidden: note('lonely') },
    headwind: {
      mesh: {
        set visible(on: boolean) {
          note('wind')(on)
        },
      },
    },
    roofHighlight: { update: note('mark') },
  }
  const screen = mountGame(options, stubWorld(parts))
  screen.game.entry.enterPlay()
  const frames = (count: number) => {
    for (let i = 0; i < count; i++) screen.game.perch.update(screen.game.world as never, 1 / 60)
  }
  frames(1)
  return { ...screen, flight, body, is, frames, roof }
}

const ON_ROOF = {
  camera: true,
  thinCity: 1,
  haze: true,
  seeds: false,
  contrails: true,
  lonely: true,
  wind: false,
  mark: null,
}
const IN_FLIGHT = { camera: false, thinCity: 0, haze: false, seeds: true, contrails: false, lonely: false, wind: true }

test('a roof changes the world, and taking off changes it back', () => {
  const { game, flight, body, is, frames, roof } = dive()
  expect(game.view).toMatchObject({ isPerched: false, showLandingPrompt: true })
  game.perch.handleLandAction()
  frames(60)
  expect(is).toEqual(ON_ROOF)
  expect(game.view).toMatchObject({ isPerched: true, showLandingPrompt: false })
  expect(body.visible).toBe(false)
  game.autopilot.toggle(true)
  expect(is.seeds).toBe(false)

  game.perch.handleLandAction()
  frames(60)
  expect(is).toEqual({ ...IN_FLIGHT, mark: roof })
  expect([body.visible, body.material.opacity]).toEqual([true, 1])
  expect(flight.triggerWingClap).toHaveBeenCalledOnce()
})

test('the bird leaves its roof when another player ends the game', () => {
  const { game, is, frames } = dive()
  game.perch.handleLandAction()
  frames(60)
  game.ending.celebrate(false)
  frames(60)
  expect(is).toMatchObject(IN_FLIGHT)
  expect(game.view.isPerched).toBe(false)
})

test('without a roof on offer there is no landing', () => {
  const { game, flight, frames } = dive()
  flight._landingCandidate = null
  frames(1)
  game.perch.handleLandAction()
  expect(game.view).toMatchObject({ isPerched: false, showLandingPrompt: false })
})

test('there is no landing in a game whose players look for one another, nor on phones', () => {
  expect(dive({ gameMode: 'findEachOther' }).game.view.showLandingPrompt).toBe(false)
  device.isPhone = true
  expect(dive().game.view.showLandingPrompt).toBe(false)
  device.isPhone = false
})

test('each roof counts once, out of as many as the city has', () => {
  const { game, roof } = dive()
  const visit = (roofId: string) => {
    roof.roofId = roofId
    game.perch.handleLandAction()
    game.perch.handleLandAction()
  }
  visit('1_2_3')
  game.store.setTotalRoofs(4837)
  visit('1_2_3')
  visit('1_2_4')
  expect(game.view.activeLandmarks).toMatchObject([
    { label: 'Rooftop Discovered', name: '1' },
    { label: 'Rooftop Discovered', name: '2 / 4837' },
  ])
  expect(game.view.celebrations).toBe(2)
})
