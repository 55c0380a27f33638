/*
 * Sends events over the real event bus to a score list on a fresh store, and compares its entries
 * as an ordered array, so a wrong order fails too.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { gameEvents } from '@/core/EventBus'
import { useGameStore } from '@/state/store'
import { useScoreList, YOU } from './useScoreList'

test('the list of scores follows a multiplayer game, and begins with this player', () => {
  setActivePinia(createPinia())
  useGameStore().setCurrentScore(7)
  // The list ends its subscriptions through `onScopeDispose`, which needs an active scope. No
  // component provides one here.
  const scope = effectScope()
  const remotePlayers = new Map([
    ['ann', {}],
    ['bob', {}],
  ])
  const scores = scope.run(() =>
    useScoreList({ remotePlayers, scores: new Map([['bob', 3]]), getDisplayName: (id) => id }),
  )
  const place = { x: 0, y: 0, z: 0 }
  gameEvents.emit('scoreChanged', { playerId: 'me', score: 8, delta: 1, isLocalPlayer: true })
  gameEvents.emit('playerJoined', { playerId: 'cem', position: place })
  gameEvents.emit('scoreChanged', { playerId: 'ann', score: 5, delta: 5 })
  gameEvents.emit('playerLeft', { playerId: 'bob' })
  const expected = [
    [YOU, 8],
    ['ann', 5],
    ['cem', 0],
  ]
  expect([...(scores ?? [])]).toEqual(expected)
  scope.stop()
  // The scope has stopped, so 'dan' must not enter the list.
  gameEvents.emit('playerJoined', { playerId: 'dan', position: place })
  expect([...(scores ?? [])]).toEqual(expected)
})
