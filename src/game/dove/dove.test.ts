/*
 * Runs the flight and the wings of the dove in steps of 1/60 second and checks where they settle,
 * without a model or a scene.
 */
import { type AnimationAction, AnimationClip, AnimationMixer, Object3D, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { bankShare, flyAlong, restingDove } from './doveMotion'
import { moveWings, restingWings } from './doveWings'

const still = { orbit: 0, ahead: 0, height: 0, lateral: 0 }
/**
 * Phases that stay at 0 replace the random swings, so the dove aims at a fixed point 8 ahead of
 * the bird. `phase` is copied because `flyAlong` adds to it in place.
 */
const newDove = () => ({ ...restingDove(), phase: { ...still }, speeds: still, _elapsedTime: 0 })

test('the dove keeps up with the bird, leans into a curve and levels out again', () => {
  const dove = newDove()
  const bird = new Vector3()
  let yaw = 0
  const fly = (seconds: number, turn: number) => {
    for (let t = 0; t < seconds; t += 1 / 60) {
      yaw += turn / 60
      bird.add(new Vector3(Math.sin(yaw), 0, Math.cos(yaw)).multiplyScalar(42 / 60))
      flyAlong(dove, bird, yaw, 1 / 60)
    }
  }
  fly(8, 0)
  expect(dove.position.distanceTo(bird)).toBeLessThan(40)
  expect(bankShare(dove)).toBeLessThan(0.02)
  fly(3, 1)
  expect(dove.bankAmount).toBeLessThan(-0.1) // tilted to the same side as the bird
  fly(6, 0)
  expect(bankShare(dove)).toBeLessThan(0.05)
  expect(dove.position.distanceTo(bird)).toBeLessThan(40)
})

test('the dove beats its wings, then glides with them spread, but never through a hard turn', () => {
  const mixer = new AnimationMixer(new Object3D())
  // The clip lasts one second, so `beat.time` is also the share of the clip.
  const beat: AnimationAction = mixer.clipAction(new AnimationClip('beat', 1, [])).play()
  const wings = restingWings()
  const times: number[] = []
  const fly = (seconds: number, banked: number) => {
    for (let t = 0; t < seconds; t += 1 / 60) {
      mixer.update(1 / 60)
      moveWings(wings, beat, banked, 0.5, 1 / 60)
      times.push(beat.time)
    }
  }
  // This ends 1.2 seconds into the glide, which lasts at least 1.8.
  fly(wings._nextFlapDuration + 1.2, 0)
  expect(wings._isGlidePhase).toBe(true)
  const [least, most] = [Math.min(...times.slice(-10)), Math.max(...times.slice(-10))]
  // The gliding pose is at 0.39, with a tremble of at most 0.01 around it.
  expect([least > 0.3, most < 0.48]).toEqual([true, true])
  fly(0.5, 0.6)
  expect(wings._isGlidePhase).toBe(false)
  fly(4, 0.6)
  // At speed 0.5 the pace is 1.3 + 0, once the hold has faded.
  expect(beat.timeScale).toBeCloseTo(1.3, 1)
})
