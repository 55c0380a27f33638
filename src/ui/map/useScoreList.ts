import { onScopeDispose, shallowReactive } from 'vue'
import { gameEvents } from '@/core/EventBus'
import { useGameStore } from '@/state/store'

/** What the map shows of a multiplayer game. */
export interface SharedGame {
  /** The other players, by id. */
  readonly remotePlayers: ReadonlyMap<string, unknown>
  /** Scores by player id. Players without points may be missing. */
  readonly scores: ReadonlyMap<string, number>
  getDisplayName(playerId: string): string
}

/** Key of this player in a list of player ids. */
export const YOU = 'You'

/** Scores by player id, in the order in which the players joined. This player comes first. */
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
