/*
 * Flies the bird through simulated seconds and checks the speed, heading, height, wing beat and
 * model that come out. Every test gets its own bird from `startFlight`, so nothing carries over
 * between tests. Requests go in through the `input` given to `fly`, through the fields of
 * `controls`, or by writing flight state directly. `fly` then runs the frames, calling its last
 * argument on each one, which lets a test record peaks or hold a value that the flight would
 * otherwise change. Time is counted in frames of 1/60 s, so `fly(1 / 60)` is a single frame.
 */
import { describe, expect, it } from 'vitest'
import { startFlight } from './testFlight'

const degrees = (radians: number) => (radians * 180) / Math.PI

describe('steering and speed', () => {
  it('cruises at 40.5 and wanders gently when left alone', async () => {
    const { flight, bird, fly } = await startFlight()
    // Both bounds start at 0, so the measured range takes in the heading 0 as well as the headings
    // flown.
    let [least, most] = [0, 0]
    fly(60, {}, () => {
      least = Math.min(least, bird.rotation.y)
      most = Math.max(most, bird.rotation.y)
    })
    // With 0 digits `toBeCloseTo` accepts a difference below 0.5, so 40.1 passes and 41.1 does
    // not.
    expect(flight._presentationSpeed).toBeCloseTo(40.5, 0)
    expect(most - least).toBeGreaterThan(0.01)
    expect(most - least).toBeLessThan(0.6)
    // Exact, because only the model rises and sinks; the bird object keeps its height over flat
    // ground.
    expect(bird.position.y).toBe(100)
    fly(2, { rotatingLeft: true })
    expect(flight._idleWobbleBlend).toBeCloseTo(0, 3)
  })

  // The last column is the sign of the bank, where left wing down is negative. Heading has the
  // opposite sign, so a left turn gives bank -1 and a growing `rotation.y`.
  it.each([
    ['left', { rotatingLeft: true }, -1],
    ['right', { rotatingRight: true }, 1],
    ['left with both keys held', { rotatingLeft: true, rotatingRight: true, rotationAxisX: 0 }, -1],
    ['by the axis, which overrides the keys', { rotatingLeft: true, rotationAxisX: -1 }, 1],
  ])('banks fully into a turn, without overshoot: %s', async (_, input, side) => {
    const { flight, bird, fly } = await startFlight()
    let most = 0
    fly(4, input, () => {
      // The peak is kept apart from the final bank because a spring that overshoots and settles
      // would still end at the right angle.
      most = Math.max(most, Math.abs(flight.bankAmount))
    })
    expect(degrees(flight.bankAmount)).toBeCloseTo(side * 42.857, 0)
    expect(degrees(most)).toBeLessThan(42.9)
    expect(Math.sign(bird.rotation.y)).toBe(-side)
  })

  it('turns more slowly at speed and while braking', async () => {
    // Returns how far the target heading turns in one second of steering left at a fixed speed.
    const turnAfter = async (speed: number, input = {}) => {
      const { flight, bird, fly } = await startFlight()
      flight.hoverSpeed = speed
      flight.maxPlayerSpeed = Math.max(speed, 58)
      fly(2, input, () => {
        // Speed and target are both rewritten on every frame. Otherwise the flight would drift
        // back to its own speed, or slow down under the brake, and the turns would not be compared
        // at the speed named.
        bird.velocity.z = flight.targetPlayerVelocity.z = speed
      })
      const before = flight.targetPlayerRotation
      fly(1, { ...input, rotatingLeft: true }, () => {
        bird.velocity.z = flight.targetPlayerVelocity.z = speed
      })
      return flight.targetPlayerRotation - before
    }
    const [slow, cruising, fast] = [await turnAfter(26), await turnAfter(38), await turnAfter(58)]
    // Together the two ratios ask for a turn at 26 that is more than 1.5 * 1.5 = 2.25 times the
    // turn at 58.
    expect(slow).toBeGreaterThan(1.5 * cruising)
    expect(cruising).toBeGreaterThan(1.5 * fast)
    // Speed is held at 38 here too, so the difference comes from the brake input and not from
    // flying slower.
    expect(await turnAfter(38, { movingBackward: true })).toBeLessThan(0.5 * cruising)
  })

  it('speeds up to 58 and brakes down to 4', async () => {
    const { flight, bird, fly } = await startFlight()
    fly(6, { movingForward: true })
    expect(bird.velocity.z).toBeCloseTo(58, 1)
    fly(6, { movingBackward: true })
    expect(bird.velocity.z).toBeCloseTo(4, 1)
    expect(flight.cameraController?.isSlowingDown).toBe(true)
  })

  it('gains a burst of speed after a bank, a sharper one when the bank is reversed', async () => {
    const burstAfterTurn = async (next = {}) => {
      const { flight, fly } = await startFlight()
      fly(4, { rotatingLeft: true })
      // Starts from the speed at the end of the turn, so that the first difference covers one
      // frame and not the whole speed.
      let speed = flight.targetPlayerVelocity.z
      let [fastest, sharpest] = [0, 0]
      fly(2, next, () => {
        // The largest gain within one frame. It starts at 0, so frames that lose speed do not
        // count.
        sharpest = Math.max(sharpest, flight.targetPlayerVelocity.z - speed)
        speed = flight.targetPlayerVelocity.z
        fastest = Math.max(fastest, speed)
      })
      return { fastest, sharpest }
    }
    const levelled = await burstAfterTurn()
    expect(levelled.fastest).toBeGreaterThan(39)
    expect((await burstAfterTurn({ rotatingRight: true })).sharpest).toBeGreaterThan(levelled.sharpest)
  })

  it('flies to the middle of the world when turned there', async () => {
    const { flight, bird, fly } = await startFlight()
    flight.snapToWorldPosition(-300, -400)
    flight.faceMiddle()
    fly(10)
    // The start is 500 from the middle, and 10 s at about 40 cover some 400 of it. The length
    // includes the height of 100, so the limit of 200 leaves about 173 on the ground.
    expect(bird.position.length()).toBeLessThan(200)
  })

  it('slides along the edge of the world', async () => {
    const { flight, bird, fly } = await startFlight()
    bird.position.x = 4999
    bird.rotation.y = Math.PI / 2
    // The target heading has to be set along with the rotation, or the bird would steer back to
    // its old heading. At a quarter turn it faces +x, straight at the edge 1 unit away.
    flight.syncLoadedState(Math.PI / 2)
    fly(1)
    expect(bird.position.x).toBe(4999.99)
  })

  it('stands still in a frame without time', async () => {
    const { flight, bird, fly } = await startFlight()
    fly(1, { rotatingLeft: true })
    const before = [bird.position.x, bird.position.z, bird.rotation.y, bird.velocity.z]
    flight.setDeltaTime(0)
    flight.updatePlayer({ movingForward: true, movingBackward: false, rotatingLeft: true, rotatingRight: false })
    expect([bird.position.x, bird.position.z, bird.rotation.y, bird.velocity.z]).toEqual(before)
    // A rate found by dividing by the frame time would be NaN here, which `toBe(0)` rejects.
    expect(bird.userData.yawRate).toBe(0)
  })
})

describe('tricks', () => {
  it('rolls once around in 1.24 s, tucked in the middle, drifting to its side', async () => {
    const { flight, bird, controls, fly, rolls } = await startFlight()
    controls.roll = 1
    fly(0.1)
    expect(flight._rollPhase).toBe('windup')
    // The windup leans against the roll first, so the angle is negative although the request was
    // 1.
    expect(flight._rollAngle).toBeLessThan(0)
    fly(0.35)
    expect(flight._rollTuckBlend).toBe(1)
    controls.roll = 1 // ignored during a roll
    fly(0.75)
    // 1.2 s have passed here and 1.3 s at the next check, which puts the end of the 1.24 s roll
    // between them.
    expect(rolls.count).toBe(0)
    fly(0.1)
    expect(rolls.count).toBe(1)
    expect(bird.position.x).toBeLessThan(-10)
    fly(2)
    // Had the second request been kept, its roll would have ended after about 2.48 s, well within
    // the 3.3 s flown by now.
    expect(rolls.count).toBe(1)
  })

  it.each([
    ['braking', 38, { movingBackward: true }],
    ['slow', 26, {}],
  ])('drops a request to roll when %s', async (_, speed, input) => {
    const { flight, bird, controls, fly } = await startFlight()
    bird.velocity.z = speed
    controls.roll = -1
    fly(1 / 60, input)
    // A second frame without the brake shows that the request was dropped and not kept for later.
    fly(1 / 60)
    expect(flight._rollTime).toBe(-1)
    expect(controls.roll).toBe(0)
  })

  it('claps its wings for a little speed, up to the top speed', async () => {
    const { flight, controls, fly } = await startFlight()
    flight.targetPlayerVelocity.z = 57
    controls.clap = true
    fly(1 / 60, { movingForward: true })
    expect(flight.targetPlayerVelocity.z).toBe(58)
    // The frame that starts the clap already counts it down: 0.8 - 0.0167 = 0.7833.
    expect(flight._clapTimer).toBeCloseTo(0.8 - 1 / 60)
  })
})

describe('height', () => {
  it('brings the autopilot to the ends of the band at 6.4 a second, easing in', async () => {
    const { flight, fly } = await startFlight()
    flight.setAutoplayAltitudeIntent(1)
    fly(1)
    // An intent of 1 dives, and lower is negative, hence the minus sign.
    expect(flight.getMouseHeightOffset()).toBeCloseTo(-6.4, 5)
    fly(30)
    expect(flight.getMouseHeightOffset()).toBe(-19)
    flight.setAutoplayAltitudeIntent(-1)
    fly(30)
    expect(flight.getMouseHeightOffset()).toBe(10)
  })

  it('holds the height at which a key is let go', async () => {
    const { flight, controls, fly } = await startFlight()
    controls.key = -1
    fly(0.5)
    const height = flight.getMouseHeightOffset()
    expect(height).toBeCloseTo(3.2, 1)
    controls.key = 0
    fly(5)
    // Compared exactly, so even a slow drift back towards the middle would fail.
    expect(flight.getMouseHeightOffset()).toBe(height)
  })

  it('rises and sinks by the mouse as fast as it asks', async () => {
    const { flight, controls, fly } = await startFlight()
    controls.mouseAltitude = true
    controls.pointer.y = 0.09
    fly(1)
    // So close to the centre the pointer asks for nothing, while 0.86 below already sinks at the
    // full 6.4 a second.
    expect(flight.getMouseHeightOffset()).toBe(0)
    controls.pointer.y = 0.86
    fly(1)
    expect(flight.getMouseHeightOffset()).toBeCloseTo(-6.4, 5)
  })

  it('is lifted over what blocks it, to 11.1 at most', async () => {
    const { flight, fly } = await startFlight()
    fly(30, {}, () => {
      flight._avoidanceClimbAssist = 1.1 // as when the way stays blocked
    })
    // This is 1.1 above the 10 that the autopilot reaches, and also the limit to which a saved
    // height is cut.
    expect(flight.getMouseHeightOffset()).toBeCloseTo(11.1)
  })

  it('swoops only in a full dive, and stays down until something else is asked', async () => {
    const { flight, controls, fly } = await startFlight()
    controls.mouseAltitude = true
    controls.pointer.y = 0.76
    fly(5)
    expect(flight.getSwoopPitch()).toBe(0)
    controls.pointer.y = 1
    fly(12)
    const deep = flight.getSwoopPitch()
    expect(deep).toBeGreaterThan(0.95)
    controls.pointer.y = 0
    fly(5)
    // A centred pointer asks for nothing, so the swoop stays exactly as deep. The climb key below
    // is what ends it.
    expect(flight.getSwoopPitch()).toBe(deep)
    controls.key = -1
    fly(1)
    expect(flight.getSwoopPitch()).toBeLessThan(0.85)
  })

  it('gains speed in a dive, nose down, and none while only its height changes', async () => {
    const { flight, controls, fly } = await startFlight()
    controls.key = 1
    // At 6.4 a second, 2 s sink the model by at most 12.8, short of the bottom at -19, so it is
    // still diving when measured.
    fly(2)
    expect(degrees(flight._altFlowPitch)).toBeCloseTo(10.5, 1)
    expect(flight._presentationSpeed).toBeGreaterThan(50)
    controls.key = 0
    fly(1 / 60)
    expect(flight._altFlowPitch).toBe(0)
  })

  // A missing height becomes 0 through the default value of the parameter. NaN passes that default
  // and has to be caught afterwards.
  it.each([
    [50, 11.1],
    [-40, -19],
    [undefined, 0],
    [Number.NaN, 0],
  ])('restores a saved height of %s as %d', async (mouseHeightOffset, height) => {
    const { flight, bird, fly } = await startFlight()
    // Gives the bird a bank and momentum, so that the zeros below prove a reset.
    fly(1, { rotatingLeft: true })
    flight.syncLoadedState(2, { mouseHeightOffset })
    expect(flight.getMouseHeightOffset()).toBeCloseTo(height)
    expect(bird.userData.mouseHeightOffset).toBeCloseTo(height)
    expect([flight.bankAmount, flight.rotationMomentum, flight.targetPlayerRotation]).toEqual([0, 0, 2])
  })

  it('follows the ground where there are hills', async () => {
    // The ground rises by 1 per unit flown along +z and levels off at 50.
    const { bird, fly } = await startFlight({
      useRuntimeDisplacement: true,
      heightmapManager: { hasHeightmap: () => true, sampleHeightmapWorldWithConfig: (_x, z) => Math.min(z, 50) },
    })
    fly(2)
    expect(bird.position.y).toBeCloseTo(100 + 2 * 0.6, 1)
    fly(120)
    // The bird climbs only 0.6 a second, so the 50 units take about 83 s of the 122 flown.
    expect(bird.position.y).toBeCloseTo(150, 0)
  })
})

describe('wings', () => {
  const clipOf = ({ flight }: Awaited<ReturnType<typeof startFlight>>) => {
    const clip = flight.animationActions.primary
    if (!clip) throw new Error('no clip')
    return clip
  }

  it('beat for 6 to 11 s and rest for 1.8 to 4 s while cruising', async () => {
    const { flight, fly } = await startFlight()
    const turns: number[] = []
    let time = 0
    let resting = false
    fly(60, {}, () => {
      time += 1 / 60
      if (flight._isGlidePhase !== resting) turns.push(time)
      resting = flight._isGlidePhase
    })
    // The first spell is measured from 0, and the one still running at the end is left out.
    // Switches at 8, 11 and 19 s give spells of 8, 3 and 8 s.
    const spells = turns.map((turn, i) => turn - (turns[i - 1] ?? 0))
    // Even the longest spells, 11 s and 4 s in turn, bring the seventh switch at 56 s.
    expect(spells.length).toBeGreaterThan(6)
    spells.forEach((spell, i) => {
      // The flight starts beating, so even indexes are beats and odd ones are rests.
      const [least, most] = i % 2 === 0 ? [6, 11] : [1.8, 4]
      expect(spell).toBeGreaterThan(least - 0.05)
      expect(spell).toBeLessThan(most + 0.05)
    })
  })

  it('rest near 39 % of the beat in a glide, which starts when thrust ends at speed', async () => {
    const started = await startFlight()
    const { flight, fly } = started
    const clip = clipOf(started)
    // The position within the clip is read below, so the animation has to advance together with
    // the flight.
    const beat = () => flight.updateAnimations()
    fly(3, { movingForward: true }, beat)
    expect(clip.timeScale).toBeCloseTo(2.05, 1)
    fly(1, {}, beat)
    expect(flight._glideAmount).toBeGreaterThan(0.9)
    expect(clip.time % 1).toBeGreaterThan(0.35)
    expect(clip.time % 1).toBeLessThan(0.46)
  })

  it('beat hard in a clap and not at all in the tuck of a roll', async () => {
    const started = await startFlight()
    const { flight, controls, fly } = started
    const clip = clipOf(started)
    fly(1)
    const cruising = clip.timeScale
    flight.triggerWingClap()
    fly(0.3)
    expect(clip.timeScale).toBeGreaterThan(1.3 * cruising)
    // Lets the 0.8 s clap run out, so that it cannot quicken the beat during the roll.
    fly(2)
    controls.roll = -1
    fly(0.55)
    expect(clip.timeScale).toBeLessThan(0.3)
  })
})

it('calls methods that are replaced during the flight', async () => {
  const { flight, bird, fly } = await startFlight()
  fly(1)
  // Assigned to the instance, these hide the methods of the class. They take effect only if the
  // flight looks them up on the object at every call.
  flight._randomFlapDuration = flight._randomGlideDuration = () => 1
  flight._computeObstacleAvoidanceInput = () => 0.5
  flight.triggerWingClap = () => {
    flight._clapTimer = 5
  }
  let [spells, resting] = [0, false]
  fly(20, {}, () => {
    if (flight._isGlidePhase !== resting) spells++
    resting = flight._isGlidePhase
  })
  expect(spells).toBeGreaterThanOrEqual(10) // the spell under way lasts up to 11 s
  // More than a full circle: a heading wrapped at one turn would fail here.
  expect(bird.rotation.y).toBeGreaterThan(2 * Math.PI)
  bird.velocity.z = 10
  fly(1 / 60, { movingForward: true })
  // Only the replacement sets 5; the class's own method would leave at most about 0.8.
  expect(flight._clapTimer).toBeGreaterThan(4)
})

describe('the model', () => {
  it('is 20 long, centred and a little raised', async () => {
    const { flight, model } = await startFlight()
    expect(model.scale.x).toBe(10)
    expect(flight._modelBasePosition.toArray()).toEqual([0, 1.5, 0])
  })

  it('is scaled from its full size, however often the scale is set', async () => {
    const { flight, model } = await startFlight()
    flight.setProximityScale(0.5)
    flight.setProximityScale(0.5)
    // Scaling the current size each time would give 2.5 after the second call.
    expect(model.scale.x).toBe(5)
  })

  it('wears the skin of the game, trail included', async () => {
    const { flight, model } = await startFlight()
    // Looks the material up anew at each call, so the check also holds if a new skin replaces it.
    const material = () => (model.children[0] as never as { material: { color: { getHex(): number } } }).material
    expect(material().color.getHex()).toBe(0x1a1a28)
    flight.setActiveSkin('swallowBlue')
    // `setActiveSkin` only stores the choice; this call makes it show.
    flight.reapplyPlayerSkin()
    expect(material().color.getHex()).toBe(0x3f1bc9)
    expect(flight.trailManager?.playerTrail?.material.color.getHex()).toBe(0xe8ecff)
  })

  it('is placed on the nearest point of the world', async () => {
    const { flight, bird } = await startFlight()
    // Cloned because the camera's position is changed in place. Without a copy it would be
    // compared with itself and the check would pass whatever happened.
    const camera = flight.camera.position.clone()
    flight.snapToWorldPosition(9000, -9000, { snapCamera: false })
    // x and z are limited separately, which leads to the corner of the world.
    expect(bird.position.toArray()).toEqual([5000, 100, -5000])
    expect(flight.camera.position).toEqual(camera)
  })
})
