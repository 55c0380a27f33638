import type { GameContext } from '@/game/context'
import { DebugConsole } from './DebugConsole'
import { createHooks } from './developerHooks'
import { follow } from './records'
import { SteeringTuner } from './SteeringTuner'

/**
 * Opens both tuning panels over a game that has just begun, and offers them and the hooks as globals in the browser's
 * console. All of this is removed at the end of the game.
 */
export function openTuning(game: GameContext): void {
  const { world, disposables } = game
  const camera = world?.playerManager.cameraController
  if (!world || !camera) return
  const hooks = createHooks(game, world)
  const debugConsole = disposables.keep(new DebugConsole(game, world, hooks))
  const steeringTuner = new SteeringTuner(world.playerManager, camera)
  disposables.onDispose(() => steeringTuner.destroy())

  // Assigning one of these globals changes the hook itself.
  const names = follow(() => Object.assign(hooks, { debugConsole, steeringTuner }))
  Object.defineProperties(window, Object.getOwnPropertyDescriptors(names))
  disposables.onDispose(() => {
    for (const name of Object.keys(names)) Reflect.deleteProperty(window, name)
  })
}
