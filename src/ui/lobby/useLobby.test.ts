/*
 * Runs the lobby against a fake session that reports whatever city `offered` holds at that moment,
 * to check which city a host starts with and how a guest's device reacts to the host's.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { CityId } from '@/core/cities/types'
import { useLobby } from './useLobby'

vi.mock('@/state/audio/AudioManager')

test('a multiplayer game needs a city that is the same for all players and that this device has', async () => {
  let offered: CityId = 'procedural'
  const session = { joinLobby: async () => {}, waitForCity: async () => offered, broadcastGameStart() {}, dispose() {} }
  const onStart = vi.fn()
  const enter = (city: CityId) =>
    effectScope().run(() =>
      useLobby({
        createNetworkManager: async () => session as never,
        canAccessCity: (city) => city !== 'london',
        cities: ['london', 'paris', 'tokyo'],
        city,
        onStart,
      }),
    ) as ReturnType<typeof useLobby>
  // `procedural` is not in `cities` and `canAccessCity` refuses `london`, so both fall back to the
  // first playable city, `paris`.
  const chosen = (['procedural', 'london', 'tokyo'] as const).map((city) => enter(city).view.city)
  expect(chosen).toEqual(['paris', 'paris', 'tokyo'])

  const { view, joinGame, startGame } = enter('paris')
  const join = async (city: CityId) => {
    offered = city
    view.joinCode = 'abcdef'
    await joinGame()
    return view.mode
  }
  expect([await join('procedural'), await join('london'), await join('tokyo')]).toEqual([
    'mapBlocked',
    'mapBlocked',
    'joined',
  ])
  // `startGame` asks for the city again, so one that was accepted on joining can still be blocked
  // before `onStart` is called.
  offered = 'procedural' // the host has chosen another city
  await startGame()
  expect([view.mode, onStart.mock.calls]).toEqual(['mapBlocked', []])
})
