import { onScopeDispose, shallowReactive } from 'vue'
import { gameEvents } from '@/core/EventBus'
import { useGameStore } from '@/state/store'

/** A game with others, as far as the map tells of it. */
export interface SharedGame {
  /** What others type to join. */
  readonly roomId: string | null
  /** The others. */
  readonly remotePlayers: ReadonlyMap<string, unknown>
  /** Of those who have any. */
  readonly scores: ReadonlyMap<string, number>
  getDisplayName(playerId: string): string
}

/** The player, in a list of ids. */
export const YOU = 'You'

/** Who has how many points, in the order in which they came; this player first. */
export function useScoreList({ remotePlayers, scores }: SharedGame): ReadonlyMap<string, number> {
  const list = shallowReactive(new Map([[YOU, useGameStore().currentScore]]))
  for (const playerId of remotePlayers.keys()) list.set(playerId, scores.get(playerId) ?? 0)
  const subscriptions = [
    gameEvents.on('scoreChanged', ({ playerId = YOU, score, isLocalPlayer }) =>
      list.set(isLocalPlayer ? YOU : playerId, score),
    ),
    gameEvents.on('playerJoined', ({ playerId }) => list.set(playerId, 0)),
    gameEvents.on('playerLeft', ({ playerId }) => list.delete(playerId)),
  ]
  onScopeDispose(() => {
    for (const end of subscriptions) end()
  })
  return list
}
