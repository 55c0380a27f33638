import { watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import type { PlayerManager } from '@/flight/PlayerManager'
import { hasBirdsInMiddle } from '@/ui/ending/endingLayout'
import { applyCameraPreset } from './cameraPreset'
import type { GameContext } from './context'

/** Delays after which the camera is fitted again: a turned phone reports its new size late, and in steps. */
const RETRIES_MS = [80, 220, 450, 700]

/**
 * Point at which the camera looks in the ending of a phone held upright, measured from the bird. It is lower than in
 * flight, so that the bird is seen above the statistics.
 */
const ENDING_LOOK_OFFSET = { x: 0, y: 4, z: 0 }

/** Keeps the camera settings suited to the window: a phone held upright shows less of the sides. */
export function followOrientation({ leaving, flight, view }: GameContext, { cameraController }: PlayerManager): void {
  if (!cameraController) return
  const apply = () => {
    const isUpright = isMobile() && innerWidth < innerHeight
    applyCameraPreset(cameraController, isUpright)
    if (view.showGameOver && hasBirdsInMiddle(innerWidth, innerHeight)) {
      cameraController.applyConfig({ ...cameraController.getConfig(), lookOffset: ENDING_LOOK_OFFSET })
    }
    flight.portraitScale = isUpright ? 1 / 1.2 : 1
  }
  apply()
  cameraController.snapToTarget()
  if (!isMobile()) return
  let timers: ReturnType<typeof setTimeout>[] = []
  const stop = () => timers.forEach(clearTimeout)
  const onTurn = () => {
    stop()
    apply()
    timers = RETRIES_MS.map((ms) => setTimeout(apply, ms))
  }
  const unwatch = watch(() => view.showGameOver, apply)
  leaving.addEventListener('abort', unwatch)
  window.addEventListener('resize', onTurn, { signal: leaving })
  window.addEventListener('orientationchange', onTurn, { signal: leaving })
  leaving.addEventListener('abort', stop)
}
