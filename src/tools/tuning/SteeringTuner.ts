/*
 * Builds a panel whose sliders are bound directly to the bird's settings, next to a record of live
 * accessors that serves the buttons. The constructor copies that record before it adds any rows,
 * and the copy is what a reset returns to. Resetting and restoring both write through the
 * accessors first and refresh the panel afterwards, because the sliders do not see such writes by
 * themselves. The checkbox at the top is a switch between these two operations.
 */
import type { CameraController } from '@/flight/camera/CameraController'
import type { PlayerManager } from '@/flight/PlayerManager'
import { addRows, createPanel, refresh } from '../panel'
import { steeringFolders } from './folders/steering'
import { type Accessor, at, copyOf, follow, live, writeInto } from './records'
import { shippedSteeringPreset } from './shippedSteeringPreset'

/**
 * A second panel, for the feel of the flight. Its sliders write into the settings that the bird reads in every frame.
 */
export class SteeringTuner {
  isVisible = true
  readonly gui = createPanel('Steering Tuner', 300, 'left', 10_001)
  readonly #values: ReturnType<typeof steeringValues>
  /** The values as they were when the panel was opened. */
  readonly _defaults: object
  #showsOriginal = false

  constructor(playerManager: PlayerManager, cameraController: CameraController) {
    this.#values = steeringValues(playerManager, cameraController)
    this._defaults = copyOf(this.#values)
    // The checkbox is bound to a pair of functions instead of a field: reading returns the flag,
    // and writing runs `#showOriginal`, which replaces the values of the flight.
    const original = live({ shown: [() => this.#showsOriginal, (on: boolean) => this.#showOriginal(on)] })
    addRows(this.gui, { rows: [['⟳ ORIGINAL (pre-branch)', 'shown']] }, original)
    addRows(this.gui, { rows: steeringFolders }, playerManager, new Set(['modelVisual.forwardDivePitch']))
    addRows(this.gui, { rows: BUTTONS }, this)
  }

  /** Restores the values that the flight had when the panel was opened. */
  reset(): void {
    writeInto(this.#values, this._defaults)
    refresh(this.gui)
  }

  /** Sets the values of an older version of the flight, for comparison. */
  restoreShipped(): void {
    writeInto(this.#values, shippedSteeringPreset)
    refresh(this.gui)
  }

  copyValues(): void {
    const text = JSON.stringify(this.#values, null, 2)
    console.info(`[SteeringTuner] current values:\n${text}`)
    // Where the browser offers no clipboard, as on pages without a secure context, the whole chain
    // is skipped, including `catch`.
    void navigator.clipboard?.writeText(text).catch(() => {}) // the log has the text too
  }

  toggle(): void {
    this.isVisible ? this.hide() : this.show()
  }

  show(): void {
    this.isVisible = true
    this.gui.show()
  }

  hide(): void {
    this.isVisible = false
    this.gui.hide()
  }

  destroy(): void {
    this.gui.destroy()
  }

  #showOriginal(on: boolean): void {
    // The flag is set before the values, because both branches refresh the panel and the checkbox
    // reads this flag. Switching off returns to the values at opening, not to those tuned just
    // before switching on.
    this.#showsOriginal = on
    if (on) this.restoreShipped()
    else this.reset()
  }
}

/**
 * The second entries are names of methods of `SteeringTuner`, looked up on the instance, so
 * renaming a method means changing it here. The constant may stand below the class because it is
 * only read in the constructor.
 */
const BUTTONS = [
  ['↺ Reset to defaults', 'reset'],
  ['⏮ Restore shipped (A/B)', 'restoreShipped'],
  ['⧉ Copy values', 'copyValues'],
] as const

/** The values that the panel's buttons restore, compare and copy. */
function steeringValues(bird: PlayerManager, camera: CameraController) {
  // Created once, outside the accessor, so that every access gets the same record. The group has
  // no setter because it is gathered from several objects and is no field of the bird.
  const altitude = altitudeValues(bird, camera)
  return live({
    modelVisual: at(bird, 'modelVisual'),
    turnSensitivity: at(bird, 'turnSensitivity'),
    hoverSpeed: at(bird, 'hoverSpeed'),
    speedSustainBase: at(bird, 'speedSustainBase'),
    controlConfig: at(bird, 'controlConfig'),
    steering: at(bird, 'steering'),
    speedFeel: at(bird, 'speedFeel'),
    tricks: at(bird, 'tricks'),
    pose: at(bird, 'pose'),
    altitude: [() => altitude],
  })
}

/**
 * The groups of the bird are taken from it once, unlike those of the camera. If one of them were
 * replaced as a whole, these accessors would still point to the old object.
 */
function altitudeValues({ altitudeFeel, altitudeConfig, proximity }: PlayerManager, camera: CameraController) {
  // The camera may replace these groups of settings, so they are looked up for every access.
  const bank = follow(() => camera.config.bankEffect)
  const swoop = follow(() => camera.config.swoopEffect)
  const band = follow(() => camera.config.altitudeFollow)
  const offset = (axis: 'y' | 'z'): Accessor<number> => [
    () => camera.baseOffset[axis],
    (value) => {
      // The camera takes all three axes together, so the other two are read at the moment of
      // writing. With an offset of (0, 37, -58), setting `y` to 40 passes (0, 40, -58).
      const { x, y, z } = camera.baseOffset
      camera.setBaseOffset(x, axis === 'y' ? value : y, axis === 'z' ? value : z)
    },
  ]
  return live({
    camBaseOffsetY: offset('y'),
    camBaseOffsetZ: offset('z'),
    dutchAngleScale: at(bank, 'dutchAngleScale'),
    heightDipScale: at(bank, 'heightDipScale'),
    camIdleBreathe: at(bank, 'idleBreathe'),
    maxDiveDepth: at(altitudeFeel, 'maxDiveDepth'),
    maxAscentOffset: at(altitudeConfig, 'maxAscentOffset'),
    diveNoseDown: at(altitudeFeel, 'diveNoseDown'),
    rateScale: at(altitudeFeel, 'rateScale'),
    windDiveGain: at(altitudeFeel, 'windDiveGain'),
    windClimbCost: at(altitudeFeel, 'windClimbCost'),
    actorSwoopDrift: at(altitudeFeel, 'actorSwoopDrift'),
    actorSwoopReturn: at(altitudeFeel, 'actorSwoopReturn'),
    swoopEnterSpeed: at(altitudeFeel, 'swoopEnterSpeed'),
    swoopExitSpeed: at(altitudeFeel, 'swoopExitSpeed'),
    camFollowScale: at(band, 'scale'),
    camMaxUp: at(band, 'maxUp'),
    camPitchDown: at(swoop, 'pitchDown'),
    camClearanceStart: at(swoop, 'clearanceStart'),
    camClearanceLift: at(swoop, 'clearanceLift'),
    camDollyAmount: at(swoop, 'dollyAmount'),
    camDescentLook: at(band, 'descentLookDrop'),
    camClimbLift: at(band, 'climbLookLift'),
    proxMinScale: at(proximity, 'minScale'),
    proxOnsetStart: at(proximity, 'onsetStart'),
    proxOnsetEnd: at(proximity, 'onsetEnd'),
  })
}
