/*
 * Builds a small skeleton of bare bones, runs the pose functions on it directly and reads the bone
 * angles or the eased blends back. The cases start from a fresh bird whose neutral state they
 * override with the few values they need. Turns are relative to a bone's present rotation, so a
 * bone may be posed again only after it has been released.
 */
import { AnimationClip, AnimationMixer, Bone, Object3D, QuaternionKeyframeTrack } from 'three'
import { describe, expect, it } from 'vitest'
import { defaultPose, easePose, findBirdBones, poseBird, releasePose } from './pose'

const names = ['Bone003', 'Bone004', 'Bone130', 'Bone131', 'Bone134', 'Bone015']

/**
 * `state` is spread last and so wins over the neutral values. Of the tail bones only Bone015 and
 * its mirror exist here; findBirdBones leaves out names it can't find.
 */
function newBird(state = {}) {
  const model = new Object3D()
  for (const name of names.flatMap((name) => [name, `${name}(mirrored)`])) {
    model.add(Object.assign(new Bone(), { name }))
  }
  const flight = {
    pose: { ...defaultPose },
    steering: { maxBankAngleDeg: 45 },
    tricks: { rollFoldAmount: 1 },
    modelVisual: { tiltScale: 0.35 },
    bankAmount: 0,
    tiltAmount: 0,
    rotationMomentum: 0,
    _rollTuckBlend: 0,
    _glideAmount: 0,
    _swoopPitch: 0,
    _wingSweepBlend: 0,
    _brakeFlareBlend: 0,
    _flutterBlend: 0,
    _flutterTime: 0,
    ...state,
  }
  const turn = (name: string) => {
    const { x, y, z } = model.getObjectByName(name)?.rotation ?? {}
    return [x, y, z]
  }
  return { model, flight, bones: findBirdBones(model), turn }
}

const near = (...angles: number[]) => angles.map((angle) => expect.closeTo(angle, 5))

describe('the pose over the wing beat', () => {
  it('folds only the inner wing in a bank', () => {
    // The bank equals the 45° limit, so the inner fold is the full 0.1: -0.9 * 0.1 at the
    // shoulder, -1.2 * 0.1 at the elbow.
    const { flight, bones, turn } = newBird({ bankAmount: -Math.PI / 4 })
    poseBird(flight, bones, 0, 0.016)
    expect(turn('Bone003')).toEqual(near(0, -0.09, 0))
    expect(turn('Bone004')).toEqual(near(0, -0.12, 0))
    expect(turn('Bone003(mirrored)')).toEqual(near(0, 0, 0))
  })

  it('tucks both wings in a roll, at most by 1.25, and leaves head, tail and legs alone', () => {
    const { flight, bones, turn } = newBird({
      bankAmount: 1,
      _rollTuckBlend: 1,
      _wingSweepBlend: 1,
      _brakeFlareBlend: 1,
    })
    poseBird(flight, bones, 1, 0.016)
    // Tuck 1 plus sweep 0.35 would be 1.35; the cap makes it 1.25, and -1.2 * 1.25 = -1.5.
    expect(turn('Bone004')).toEqual(near(0, -1.5, 0))
    expect(turn('Bone004(mirrored)')).toEqual(near(0, -1.5, 0))
    for (const name of ['Bone130', 'Bone131', 'Bone134', 'Bone015']) expect(turn(name)).toEqual(near(0, 0, 0))
  })

  it('holds the head against the roll and turns it where the bird looks', () => {
    const { flight, bones, turn } = newBird({ bankAmount: 0.4, rotationMomentum: -1 })
    poseBird(flight, bones, 1, 0.016)
    const [x, , z] = turn('Bone130')
    // The neck takes 0.6 of each turn and the head the other 0.4. Roll is -0.4 * 0.5 = -0.2, yaw
    // is -0.3 - 0.15 = -0.45.
    expect(x).toBeCloseTo(0.6 * -0.2, 2)
    expect(z).toBeCloseTo(0.6 * -0.45, 2)
  })

  it('does not add up on a bone that the clip holds still', () => {
    const { model, flight, bones, turn } = newBird({ _brakeFlareBlend: 1 })
    const still = new QuaternionKeyframeTrack('Bone134.quaternion', [0, 1], [0, 0, 0, 1, 0, 0, 0, 1])
    const mixer = new AnimationMixer(model)
    mixer.clipAction(new AnimationClip('beat', 1, [still])).play()
    for (let frame = 0; frame < 5; frame++) {
      // Release, mixer, pose: without the release the legs would gain -0.9 in each frame, since
      // the mixer doesn't rewrite an unchanged value.
      releasePose(bones)
      mixer.update(0.016)
      poseBird(flight, bones, 0, 0.016)
    }
    expect(turn('Bone134')).toEqual(near(0, 0, -0.9))
    expect(turn('Bone131')).toEqual(near(0, 0, 0))
  })

  it('flutters only in a fast glide', () => {
    const blend = (state: object, speed: number) => {
      const { flight } = newBird(state)
      // 300 steps make 4.8 s, enough for the blends to reach their targets. Flutter needs a speed
      // above 74 - 6 = 68 and a glide above 0.5; speed 60 is halfway from 46 to 74, hence sweep
      // 0.5.
      for (let i = 0; i < 300; i++) easePose(flight, speed, false, 0.016)
      return flight
    }
    expect(blend({ _glideAmount: 1 }, 70)._flutterBlend).toBeCloseTo(1)
    expect(blend({ _glideAmount: 1 }, 60)._flutterBlend).toBeCloseTo(0)
    expect(blend({ _glideAmount: 0.4 }, 80)._flutterBlend).toBeCloseTo(0)
    expect(blend({ _glideAmount: 1 }, 60)._wingSweepBlend).toBeCloseTo(0.5)
  })
})
