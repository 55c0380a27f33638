/*
 * Runs the bird's flight over a small town. The constructor connects scene, bird, input and
 * camera. After that, `resize` fits the picture to its place, `step` advances everything by one
 * time step, and `draw` shows the result. Within a step, input comes first, then the bird, the
 * swoop, the camera and the trail, each using what those before it have just worked out.
 */
import { Color, FogExp2, PerspectiveCamera, Scene, WebGLRenderer } from 'three'
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { GameConstants } from '@/core/GameConstants'
import { PlayerManager } from '@/flight/PlayerManager'
import { advanceSwoop, proximityScale, startSwoop } from '@/flight/swoop'
import { applyCameraPreset } from '@/game/cameraPreset'
import { createLights } from '@/game/stage'
import { InputHandler } from '@/input/InputHandler'
import { buildTown } from './town'

const WORLD = {
  world: { min_x: -1900, max_x: 1900, min_z: -1900, max_z: 1900 },
  baseTileX: 0,
  baseTileY: 0,
  tileSize: 1000,
  zoom: 14,
  heightmapNamespace: 'yard',
}
/**
 * The state that the input handler is told at every turn: the game is running, with nothing open
 * over it.
 */
const PLAYING = { showInstructions: false, isPaused: false, showGameOver: false }

/** The flight without the rest of the game: input, bird, camera and trail, updated in the same order as in a game. */
export class FlightYard {
  readonly renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true })
  /**
   * The aspect of 1 holds only until `resize` is called.
   */
  readonly camera = new PerspectiveCamera(
    GameConstants.CAMERA.FOV,
    1,
    GameConstants.CAMERA.NEAR,
    GameConstants.CAMERA.FAR,
  )
  readonly scene = new Scene()
  readonly town = buildTown()
  readonly input = new InputHandler()
  readonly swoop = startSwoop()
  readonly flight: PlayerManager

  /**
   * Without a bird, the flight gets `null` as its model and no animations, and the player is
   * created all the same.
   */
  constructor(bird: GLTF | null) {
    this.scene.background = new Color(0xcfdbe3)
    // The same colour as the background, so that the far end of the town fades into the sky.
    this.scene.fog = new FogExp2(0xcfdbe3, 0.0006)
    this.scene.add(...createLights(), this.town)
    document.body.append(this.renderer.domElement)

    this.flight = new PlayerManager(this.scene, this.camera, null, WORLD)
    this.flight.setPlayerModel(bird?.scene ?? null, bird?.animations)
    this.flight.createPlayer({ position: GameConstants.PLAYER.INITIAL_POSITION })
    this.flight.setInputHandler(this.input)
    this.input.registerEventListenersWithState(() => PLAYING)
    const { cameraController } = this.flight
    if (cameraController) applyCameraPreset(cameraController, false)
    // After the preset, so that the camera jumps to where the preset wants it instead of starting
    // elsewhere.
    cameraController?.snapToTarget()
  }

  resize(width: number, height: number): void {
    this.renderer.setSize(width, height)
    this.camera.aspect = width / height
    // three.js does not notice a changed aspect by itself. Without this call the picture would be
    // stretched.
    this.camera.updateProjectionMatrix()
  }

  step(dt: number): void {
    const { input, flight, swoop } = this
    input.updateGamepadState(PLAYING)
    input.updateFlightLookIdle()
    input.updateKeyboardFlightIntent()
    input.updateScrollAltitude()

    // Read after the four updates above, so that the bird gets this step's input and not the last
    // one's.
    const controls = input.getInputState()
    flight.setDeltaTime(dt)
    flight.updatePlayer(controls)
    advanceSwoop(swoop, flight, controls.movingBackward, dt)
    // The swoop raises the town instead of lowering the bird: a `raise` of 20 puts the town at
    // -280. So `advanceSwoop` has to run before.
    this.town.position.y = swoop.raise - 300
    // Worked out once, after the bird has moved, and given to both bird and camera so that they
    // agree.
    const scale = proximityScale(swoop, flight)
    flight.setProximityScale(scale)
    flight.cameraController?.setSwoopIntensity(swoop.intensity)
    flight.cameraController?.setProximityScale(scale)
    // After intensity and scale are set, or the camera would lag one step behind them.
    flight.cameraController?.update(dt)
    flight.updateAnimations()
    const wind = flight.getWindInfo()
    // Without wind information the trail keeps the boost it had.
    if (wind) flight.trailManager?.setWindBoost(wind.effect, GameConstants.WIND.MAX_EFFECT)
    flight.trailManager?.updatePlayerTrail(flight.playerObject, input)
  }

  draw(): void {
    // Changes nothing in the flight, so several steps may be taken for one picture.
    this.renderer.render(this.scene, this.camera)
  }

  describe(): string {
    const { flight, swoop } = this
    // From radians to whole degrees: π / 6 becomes 30.
    const degrees = (radians: number) => Math.round((radians * 180) / Math.PI)
    return [
      `speed ${flight._presentationSpeed?.toFixed(1)}  wind ${flight.currentWindEffect.toFixed(1)}`,
      `bank ${degrees(flight.bankAmount)}°  pitch ${degrees(flight._visualPitchSmoothed)}°  glide ${flight._glideAmount.toFixed(2)}`,
      `height ${flight.getMouseHeightOffset().toFixed(1)}  swoop ${swoop.intensity.toFixed(2)}`,
    ].join('\n')
  }
}
