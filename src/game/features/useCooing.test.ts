import { Object3D, PerspectiveCamera, Scene, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { GameContext } from '../context'
import { CooEffectManager } from '../coo/CooEffectManager'
import { Pigeon } from '../pigeons/Pigeon'
import { Pickup } from '../seeds/Pickup'
import { useCooing } from './useCooing'

vi.mock('@/state/audio/AudioManager', () => ({ playBirdseedSound: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Creates a bird at the origin that flies along +z, and pigeons at these distances ahead of it. */
function startGame(...ahead: number[]) {
  const bird = Object.assign(new Object3D(), { velocity: new Vector3(0, 0, 40) })
  const camera = new PerspectiveCamera()
  const allActivePigeons = ahead.map((z) => {
    const pigeon = new Pigeon(0, 0)
    pigeon.position.set(0, 3, z) // at the height of the bird's beak
    return pigeon
  })
  const cooEffectManager = new CooEffectManager(new Scene())
  const store = {
    sessionBestStreak: 0,
    bestStreak: 11,
    // Raises both bests as hits come in. `useCooing` compares a hit with `bestStreak` before it
    // calls this, otherwise no hit could ever count as a record.
    updateBestStreak(hits: number) {
      store.sessionBestStreak = Math.max(store.sessionBestStreak, hits)
      store.bestStreak = Math.max(store.bestStreak, hits)
    },
  }
  // Neither `isMultiplayer` nor `gameMode` is set, so a coo emits no events and looks for no other
  // players.
  const game = {
    store,
    options: {},
    leaving: new AbortController().signal,
    autopilot: { noteOwnCoo: vi.fn() },
    tutorial: { onPlayerCooed: vi.fn() },
    view: { cooRadius: 1, currentCooHitCount: 0, streakVisible: false, isNewRecord: false, gamificationHidden: false },
    world: {
      camera,
      allActivePigeons,
      cooEffectManager,
      playerManager: { playerObject: bird },
      seedBursts: { triggerEffect: vi.fn() },
      pigeonManager: {
        // The mark is essential: without it the same pigeon would be counted again at each sample
        // of the coo.
        handlePigeonHit: (pigeon: Pigeon) => {
          pigeon.userData.isHit = true
        },
        applyHitMaterial: vi.fn(),
      },
    },
  }
  const cooing = useCooing(game as unknown as GameContext)
  const listen = (seconds: number) => {
    // Runs at 60 frames per second, so `listen(0.1)` makes 6 updates. The collision check skips
    // samples less than 1/30 s apart.
    for (let frame = 0; frame < seconds * 60; frame++) {
      cooEffectManager.updateCooEffect(bird, 1 / 60, camera, cooing.checkCooCollisions)
    }
  }
  return { ...game, cooing, listen, pigeons: allActivePigeons }
}

test('a coo hits pigeons at the beak at once, and others when it reaches them', () => {
  const { cooing, listen, view, pigeons } = startGame(6, 60, 500)
  const hits = () => pigeons.map(({ userData }) => userData.isHit)
  cooing.startCooing()
  expect(hits()).toEqual([true, false, false])
  listen(0.1)
  expect(hits()).toEqual([true, false, false])
  listen(1)
  expect(hits()).toEqual([true, true, false])
  // The first coo is still animating after 1.1 s. The refused call returns before it resets the
  // counter, so the two hits remain.
  expect(cooing.startCooing()).toBe(false)
  expect(view.currentCooHitCount).toBe(2)
})

// A streak needs 10 hits and the stored best is 11. So 10 hits show a streak without a record, and
// the twelfth hit is the first to beat 11.
test.each([
  { hits: 9, streakVisible: false, isNewRecord: false },
  { hits: 10, streakVisible: true, isNewRecord: false },
  { hits: 12, streakVisible: true, isNewRecord: true },
])('streak and record after $hits pigeons in one coo', ({ hits, ...expected }) => {
  const { cooing, view, store } = startGame(...Array(hits).fill(6))
  cooing.startCooing()
  expect(view).toMatchObject({ currentCooHitCount: hits, ...expected })
  expect(store.sessionBestStreak).toBe(hits)
})

// The first coo's delay of 1200 ms has 100 ms left when the second coo begins. It runs out during
// the next 200 ms, but by then the number of coos has changed from 1 to 2, so it leaves the new
// streak alone.
test('a streak stays for a moment after its coo, unless the next one begins', async () => {
  const { cooing, listen, view, pigeons } = startGame(...Array(20).fill(6))
  cooing.startCooing()
  listen(2.2)
  cooing.onCooAnimationEnd()
  await vi.advanceTimersByTimeAsync(1100)
  expect(view.streakVisible).toBe(true)
  // Pigeons that are already hit are skipped, so the second coo needs them cleared to reach a
  // streak of its own.
  for (const { userData } of pigeons) userData.isHit = false
  cooing.startCooing()
  await vi.advanceTimersByTimeAsync(200)
  expect(view.streakVisible).toBe(true) // the streak of the new coo
  listen(2.2)
  cooing.onCooAnimationEnd()
  await vi.advanceTimersByTimeAsync(1300)
  expect(view.streakVisible).toBe(false)
})

test('seeds make the next coo stronger, up to a limit', () => {
  const { cooing, view } = startGame()
  cooing.handlePickupCollected(new Pickup('0,0', true))
  expect(view.cooRadius).toBeCloseTo(1.6)
  // At 2.9 even a single portion of seeds would pass the limit, so the radius stops at 3.
  view.cooRadius = 2.9
  cooing.handlePickupCollected(new Pickup('0,0', false))
  expect(view.cooRadius).toBe(3)
})

test("another player's hit is shown on the nearest pigeon far from the camera, never on the soulmate", () => {
  const { cooing, pigeons } = startGame(30, 300, 200)
  const soulmate = new Pigeon(0, 0, true)
  const place = { x: 0, y: 0, z: 40 }
  // The soulmate stands exactly at the place of the hit, so it would win if distance alone
  // decided.
  soulmate.position.copy(place)
  const section = { pigeons: [soulmate, ...pigeons] }
  // The camera is at the origin. The pigeon at 30 is nearest to the place but also close to the
  // camera, so it is taken last, after those at 200 and 300.
  for (const [i, expected] of [2, 1, 0].entries()) {
    cooing.applyLiveHit(section, place)
    expect(pigeons[expected].position).toMatchObject(place)
    expect(pigeons.filter(({ userData }) => userData.isHit)).toHaveLength(i + 1)
  }
  // Only the soulmate is left without a hit now, and it must not be used even as a last resort.
  cooing.applyLiveHit(section, place)
  expect(soulmate.userData.isHit).toBe(false)
})
