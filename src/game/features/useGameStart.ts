import { Vector3 } from 'three'
import { inject, onMounted } from 'vue'
import { getPerformanceTier, isMobile } from '@/core/device/DevicePerformance'
import { windSystem } from '@/core/wind'
import { i18n } from '@/i18n/i18n'
import { loadKeyboardLayoutMap } from '@/input/keyboard/keyboardLayout'
import { requestKeepAwake } from '@/state/feedback/keepAwake'
import { FLIGHT_MAX_POINTS, setFlightHistoryMaxPoints } from '@/state/flightHistory'
import { applyStoredOrientationLock } from '@/state/orientationLock'
import { buildWorld } from '../buildWorld'
import { type GameContext, OPEN_TOOLS } from '../context'
import type { GameWorld } from '../GameWorld'
import { loadModels } from '../loadModels'
import { wait } from '../waits'

/** How long the start waits at most for the tiles around the bird. */
const LONGEST_TILE_WAIT_MS = 12_000
const SCENE_FADE_MS = 800
/** Number of points of the flown path that a phone keeps, by its performance. */
const PHONE_FLIGHT_POINTS = { low: 5000, medium: 10_000, high: 20_000 }

export interface GameStart {
  /** Starts to build the world while another screen is still shown, a little in every frame. */
  prepareWorld(): void
  /** Builds and shows the world of the current city. False if the player has left or the world can't be built. */
  startGame(): Promise<boolean>
}

export function useGameStart(game: GameContext): GameStart {
  const { store, view, options, leaving, disposables } = game
  const openTools = import.meta.env.DEV ? inject(OPEN_TOOLS, null) : null

  let preparation: Promise<GameWorld | null> | null = null

  async function startGame(): Promise<boolean> {
    try {
      const world = await (preparation ?? makeWorld())
      preparation = null
      if (world) await openWorld(world)
      return !leaving.aborted
    } catch (error) {
      if (!leaving.aborted) giveUp(error)
      return false
    }
  }

  /** Builds the world; null if the player has left meanwhile. */
  async function makeWorld(): Promise<GameWorld | null> {
    performance.mark('game-start')
    try {
      store.initializeWorldConfig()
      if (!options.isMultiplayer) windSystem.resetLocal()
      await closePhoneBriefing()
      const models = await loadModels()
      const world = leaving.aborted ? null : await buildWorld(game, models)
      return leaving.aborted ? null : world
    } finally {
      if (leaving.aborted) disposables.dispose() // frees what was created after the game had ended
    }
  }

  /** Closes the briefing on a phone: the city needs the memory of its globe. */
  async function closePhoneBriefing() {
    if (!isMobile() || !view.showInstructionsLayer) return
    view.showInstructionsLayer = false
    await wait(70, leaving)
  }

  async function prepareWorld() {
    preparation = makeWorld()
    const world = await preparation.catch(() => null) // `startGame` reports the error
    if (!world) return
    world.cityGrid.initialTilesReadyFired = true // tiles now take turns, so that the screen in front stays smooth
    callTiles(world)
  }

  async function openWorld(world: GameWorld) {
    game.world = world
    game.multiplayer.join(world)
    world.renderer.domElement.className = 'world-canvas'
    document.getElementById('pigeon-game-container')?.append(world.renderer.domElement)
    world.playerManager.cameraController?.setIntroZoomImmediate(view.showInstructions)
    if (view.showInstructions) game.intro.open(world)
    game.controlSettings.apply(world)
    if (isMobile()) {
      world.inputHandler.enableTouchControls()
      world.inputHandler.registerTouchListeners()
    }
    game.graphics.apply()
    store.unpauseGame()
    game.loop.start()
    performance.mark('game-built')
    await waitForFirstTiles(world)
    if (leaving.aborted) return
    performance.mark('game-tiles')
    openTools?.(game)
    await compileShaders(world)
    if (leaving.aborted) return
    performance.mark('game-shaders')
    world.postProcessingManager.render() // the first picture takes long, so it is drawn under the white cover
    // Two frames give the GPU time to finish that picture.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    if (leaving.aborted) return
    void fadeInScene()
  }

  function callTiles({ cityGrid, playerManager: { playerObject: bird } }: GameWorld) {
    if (bird) cityGrid.updateWithFacingDirection(bird.position, bird.getWorldDirection(new Vector3()))
  }

  async function waitForFirstTiles(world: GameWorld) {
    const { cityGrid } = world
    callTiles(world)
    const tiles = cityGrid.gridSections.size
    if (tiles > 0) await Promise.race([cityGrid.waitForInitialTiles(tiles), wait(LONGEST_TILE_WAIT_MS, leaving)])
    cityGrid.initialTilesReadyFired = true
  }

  async function compileShaders({ postProcessingManager }: GameWorld) {
    try {
      await postProcessingManager.compile()
    } catch (error) {
      console.warn('[Shader] compile failed, falling back to lazy compile:', error)
    }
  }

  async function fadeInScene() {
    view.sceneFadeOpacity = 0
    await wait(SCENE_FADE_MS + 50, leaving)
    view.showSceneFade = false
  }

  /** Tells the player that the world can't be built, for example without WebGL, and returns to the menu. */
  function giveUp(error: unknown) {
    console.error('[Game] The world could not be built:', error)
    alert(i18n.global.t('game.startFailed'))
    options.goToMainMenu()
  }

  onMounted(async () => {
    setFlightHistoryMaxPoints(isMobile() ? PHONE_FLIGHT_POINTS[getPerformanceTier()] : FLIGHT_MAX_POINTS)
    void requestKeepAwake()
    applyStoredOrientationLock()
    void loadKeyboardLayoutMap() // the layout is needed by texts that name keys
    if ((options.startsAtOnce || options.isMultiplayer) && (await startGame())) game.entry.enterPlay()
  })

  return { prepareWorld, startGame }
}
