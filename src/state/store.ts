import { defineStore } from 'pinia'
import { shallowReactive, toRefs } from 'vue'
import { completionActions, completionGetters } from './completions'
import { coverage } from './coverage'
import { discoveryActions, discoveryGetters } from './discoveries'
import { packActions, packGetters } from './packs/installState'
import { runActions } from './run'
import { saveActions, saveGetters } from './saves/actions'
import { settingsActions } from './settings'
import { startState } from './state'
import { worldActions, worldGetters } from './world'

/**
 * The store of the page: settings, the running game, its city, records and saves. Members and getters are read as
 * `store.name`, actions are called as `store.name(argument)`.
 */
export const useGameStore = defineStore('game', () => {
  const state = shallowReactive(startState())
  const world = worldActions(state)
  return {
    ...toRefs(state),
    ...settingsActions(state),
    ...runActions(state),
    ...world,
    ...worldGetters(state),
    ...coverage(state),
    ...discoveryActions(state),
    ...discoveryGetters(state),
    ...completionActions(state),
    ...completionGetters(state),
    ...packActions(state),
    ...packGetters(state),
    ...saveActions(state, world),
    ...saveGetters(state),
  }
})

export type GameStore = ReturnType<typeof useGameStore>
