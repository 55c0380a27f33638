/*
 * Gives tests a bird that is ready to fly and input that they can script. startFlight builds a
 * PlayerManager around a box model, connects TestControls, switches the wind off and returns these
 * with a `fly` function that steps at 60 frames per second. Tests change the fields of the
 * controls between calls to `fly`, or in its `watch` callback.
 */
import { AnimationClip, BoxGeometry, Group, Mesh, MeshStandardMaterial, PerspectiveCamera, Scene } from 'three'
import type { FlightControls, FlightInput } from './controls'
import { PlayerManager, type PlayerOptions } from './PlayerManager'

/** Input devices for tests, which write the answers into its fields. */
export class TestControls implements FlightControls {
  stick: ReturnType<FlightControls['getAnalogInput']> = null
  roll = 0
  clap = false
  key = 0 // vertical input of the keys, not smoothed: -1 climbs, 1 dives
  pointer = { x: 0, y: 0 }
  device = 'keyboard'
  mouseAltitude = false
  readonly #offset = { x: 0, y: 0 }
  readonly #looked = { x: 0, y: 0 }

  getAnalogInput = () => this.stick
  /**
   * Reading a request clears it, so a roll set once by a test is handed out once. Claps work the
   * same way.
   */
  consumeRollRequest = () => {
    const roll = this.roll
    this.roll = 0
    return roll
  }
  consumeClapRequest = () => {
    const clap = this.clap
    this.clap = false
    return clap
  }
  getMouseScreenOffset = () => {
    this.#offset.x = this.pointer.x
    // A pressed key wins over the pointer, which counts only while `key` is 0. The same object is
    // returned each time, so a kept reference shows later values.
    this.#offset.y = this.key || this.pointer.y
    return this.#offset
  }
  getKeyboardFlightIntentY = () => this.key
  getScrollAltitudeIntentY = () => 0
  getLastInputDevice = () => this.device
  isTouchControlsEnabled = () => false
  isMouseAltitudeEnabled = () => this.mouseAltitude
  isGamepadAltitudeActive = () => this.device === 'gamepad' && this.pointer.y !== 0
  getLookOffset = () => this.#looked
  resetLookOffset = () => {}
}

export const LEVEL: FlightInput = {
  movingForward: false,
  movingBackward: false,
  rotatingLeft: false,
  rotatingRight: false,
}

const world = {
  world: { min_x: -5000, max_x: 5000, min_z: -5000, max_z: 5000 },
  baseTileX: 0,
  baseTileY: 0,
  tileSize: 1000,
  zoom: 14,
  heightmapNamespace: 'test',
}

/** A bird in the middle of an empty, windless world, with a box for a body and a wing beat of 1 s. */
export async function startFlight(options?: PlayerOptions) {
  // An object rather than a number, so that the count a test receives goes on rising as rolls are
  // recorded.
  const rolls = { count: 0 }
  const store = {
    activeSkin: null as string | null,
    recordBarrelRoll: () => {
      rolls.count++
    },
  }
  const flight = new PlayerManager(new Scene(), new PerspectiveCamera(40), store, world, options)
  const model = new Group().add(new Mesh(new BoxGeometry(2, 0.4, 1), new MeshStandardMaterial()))
  // The clip has a length but no tracks: its time runs, but it moves no part of the model.
  flight.setPlayerModel(model, [new AnimationClip('beat', 1, [])])
  await flight.createPlayer({ position: { x: 20, y: 100, z: 0 } })
  const controls = new TestControls()
  flight.setInputHandler(controls)
  flight.windEnabled = false
  flight._idleWobbleTime = 0

  /** Flies on with this input and calls `watch` after every frame. */
  const fly = (seconds: number, input: Partial<FlightInput> = {}, watch = () => {}) => {
    // Directions left out of `input` count as released, and the record stays the same for the
    // whole call.
    const record = { ...LEVEL, ...input }
    flight.setDeltaTime(1 / 60)
    // Rounding makes 0.5 s exactly 30 frames; less than half a frame flies none.
    for (let frame = 0; frame < Math.round(seconds * 60); frame++) {
      flight.updatePlayer(record)
      watch()
    }
  }
  const bird = flight.playerObject
  if (!bird) throw new Error('no bird')
  return { flight, bird, model, controls, fly, rolls }
}
