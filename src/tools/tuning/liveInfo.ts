/*
 * Offers read-only texts about the running game, computed when they are read, while a frame loop
 * counts until it is disposed of.
 */
import { MathUtils, type Vector3 } from 'three'
import type { Belongings } from '@/core/Belongings'
import type { GameWorld } from '@/game/GameWorld'
import { live } from './records'

/** Position and heading of the bird, position of the camera, and the frames drawn in the last second. */
export function liveInfo({ playerManager: { playerObject: bird }, camera }: GameWorld, disposables: Belongings) {
  // Shown until the first second has been counted.
  let fps = '60'
  let frames = 0
  let since = performance.now()
  let request = requestAnimationFrame(count)
  disposables.onDispose(() => cancelAnimationFrame(request))

  // Asks for the next frame first, so the early return can't end the loop.
  function count(now: number) {
    request = requestAnimationFrame(count)
    frames++
    if (now - since < 1000) return
    fps = String(frames)
    frames = 0
    since = now
  }

  return live({
    playerPos: [() => written(bird?.position)],
    playerRot: [() => `${MathUtils.radToDeg(bird?.rotation.y ?? 0).toFixed(1)}°`],
    cameraPos: [() => written(camera.position)],
    fps: [() => fps],
  })
}

/**
 * Without a bird the text is empty.
 */
const written = (place?: Vector3) => place?.toArray().map(Math.round).join(', ') ?? ''
