/*
 * Assembles the 3D side of a game in the order in which the parts need one another: renderer and
 * input, then the city, then the player who flies over it, then the effects and pigeons. It waits
 * twice, for the city grid and for the player. Links that a constructor can't take, because the
 * other part doesn't exist yet, are assigned once `world` is complete, and the grid sections are
 * set up after that. Managers go to `disposables` as they are created, so if a wait fails, those
 * built so far are already registered for disposal.
 */
import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { PlayerManager } from '@/flight/PlayerManager'
import { InputHandler } from '@/input/InputHandler'
import { LocalAuthority } from '@/net/LocalAuthority'
import { BuildingShadowMap } from '@/render/BuildingShadowMap'
import { discardRenderer } from '@/render/canvas'
import { PostProcessingManager } from '@/render/post/PostProcessingManager'
import { StatsManager } from '@/render/StatsManager'
import { WindowManager } from '@/render/WindowManager'
import { registerRumbleDeviceProvider } from '@/state/feedback/rumble'
import { AmbientParticles } from '@/world/ambience/AmbientParticles'
import { EdgeBarrier } from '@/world/ambience/EdgeBarrier'
import { FogManager } from '@/world/ambience/FogManager'
import { PlaneTrails } from '@/world/ambience/PlaneTrails'
import { Stars } from '@/world/ambience/Stars'
import { VolumetricClouds } from '@/world/ambience/VolumetricClouds'
import { CityGrid } from '@/world/CityGrid'
import { heightmapManager } from '@/world/heights/HeightmapManager'
import { AreaOverlay } from '@/world/labels/AreaOverlay'
import { RoofHighlight } from '@/world/roofs/RoofHighlight'
import { addPigeons } from './addPigeons'
import { DustCloud } from './air/DustCloud'
import type { GameContext } from './context'
import { CooEffectManager } from './coo/CooEffectManager'
import { SoulmateDoveManager } from './dove/SoulmateDoveManager'
import { HeadwindEffectManager } from './effects/HeadwindEffectManager'
import { PickupEffectManager } from './effects/PickupEffectManager'
import { FeatherClueManager } from './feather/FeatherClueManager'
import type { GameModels, GameWorld } from './GameWorld'
import { followOrientation } from './orientation'
import { PickupManager } from './seeds/PickupManager'
import { createCamera, createRenderer, createScene } from './stage'

/**
 * Creates all 3D objects of one game. What `disposables` keeps is disposed at the game's end, last in, first out. To
 * add a manager, add one line to `world`: `stars: disposables.keep(new Stars(scene)),`.
 */
export async function buildWorld(game: GameContext, models: GameModels): Promise<GameWorld> {
  const { store, disposables } = game
  const scene = createScene()
  const camera = createCamera()
  const renderer = createRenderer()
  // Registered before everything below, so the renderer is discarded after the parts that were
  // constructed with it.
  disposables.onDispose(() => discardRenderer(renderer))
  game.picture.watchContext(renderer)

  const inputHandler = disposables.keep(new InputHandler())
  connectInput(game, inputHandler)

  const cityGrid = disposables.keep(new CityGrid(scene, camera, store.cityGridConfig))
  await cityGrid.initialize()
  // Deliberately not awaited: the total arrives in the store whenever it is loaded, and the world
  // is built meanwhile.
  void countRoofs(game, cityGrid)
  const buildingShadowMap = disposables.keep(new BuildingShadowMap(renderer))
  cityGrid.buildingShadowMap = buildingShadowMap
  cityGrid.shaderManager?.setShadowMap(buildingShadowMap)

  const playerManager = disposables.keep(
    new PlayerManager(scene, camera, store, store.worldConfig, { cityGrid, heightmapManager }),
  )
  playerManager.setPlayerModel(models.player?.scene ?? null, models.player?.animations)
  await playerManager.createPlayer(store.player)
  // Follows the awaited `createPlayer`, so there is a player to turn.
  playerManager.faceMiddle()
  playerManager.setInputHandler(inputHandler)
  followOrientation(game, playerManager)

  const postProcessingManager = disposables.keep(new PostProcessingManager(renderer, scene, camera))
  postProcessingManager.applyCityVisuals()
  postProcessingManager.setCityGrid(cityGrid)
  const windowManager = disposables.keep(new WindowManager(camera, renderer))
  windowManager.setPostProcessingManager(postProcessingManager)

  // The properties are evaluated from top to bottom, so their order is the order of creation, and
  // the reverse is the order of disposal. The two spreads merge in further managers; a later
  // property of the same name would replace an earlier one.
  const world: GameWorld = {
    scene,
    camera,
    renderer,
    models,
    inputHandler,
    cityGrid,
    buildingShadowMap,
    playerManager,
    postProcessingManager,
    windowManager,
    statsManager: showFrameRate(game),
    dust: disposables.keep(new DustCloud(scene)),
    fogManager: disposables.keep(new FogManager(scene)),
    volumetricClouds: disposables.keep(new VolumetricClouds(scene)),
    stars: disposables.keep(new Stars(scene)),
    planeTrails: disposables.keep(new PlaneTrails(scene)),
    ambientParticles: disposables.keep(new AmbientParticles(scene)),
    edgeBarrier: disposables.keep(new EdgeBarrier(scene, store.worldConfig.world)),
    roofHighlight: disposables.keep(new RoofHighlight(scene)),
    ...addPigeons(game, { scene, camera, models, cityGrid, playerManager }),
    ...game.multiplayer.addOthers({ scene, camera, models }),
    cooEffectManager: disposables.keep(new CooEffectManager(scene, postProcessingManager)),
    pickupManager: disposables.keep(
      new PickupManager(scene, camera, store.worldConfig, game.cooing.handlePickupCollected),
    ),
    seedBursts: disposables.keep(new PickupEffectManager(scene)),
    headwind: disposables.keep(new HeadwindEffectManager(scene)),
    featherClue: disposables.keep(new FeatherClueManager(scene)),
    soulmateDove: game.options.gameMode === 'soulmate' ? disposables.keep(new SoulmateDoveManager(scene)) : undefined,
  }
  const { gridSectionManager, pickupManager } = world
  // In the mobile build the particles exist too, but they are not given the city's ambient
  // setting.
  if (buildType !== 'mobile') world.ambientParticles.setAmbient(cityManager.getCurrentConfig().visuals.ambient)
  // The sections were created within `addPigeons`, before there was a pickup manager, so they
  // receive it here.
  gridSectionManager.pickupManager = pickupManager
  inputHandler.initializeMousePicking(camera, scene, pickupManager)
  // Without street labels the game runs with no discoveries to follow and no area overlay.
  if (cityGrid.streetLabels) {
    game.discoveries.follow(cityGrid.streetLabels)
    postProcessingManager.areaLabels = new AreaOverlay(renderer, camera, cityGrid.streetLabels.names)
  }
  // Comes after the links above, so the sections have their pickup manager and the pigeon manager
  // knows the sections before any are set up.
  gridSectionManager.initializeGridSections()
  // Nothing here reads the local authority again; it is kept just so that it is disposed with the
  // game.
  if (!game.options.isMultiplayer) disposables.keep(new LocalAuthority(store))
  return world
}

/** Reads how many roofs the city has. The game starts without waiting for it. */
async function countRoofs({ store, leaving }: GameContext, cityGrid: CityGrid): Promise<void> {
  await cityGrid._loadRoofTotal()
  // The game may have ended during the loading; its store is then left alone.
  if (!leaving.aborted) store.setTotalRoofs(cityGrid.getTotalRoofs())
}

/** Shows the frame rate, in development and if the address contains "stats". */
function showFrameRate({ disposables }: GameContext): StatsManager | undefined {
  // `has` asks only whether the parameter is there, so `?stats` works without a value. Otherwise
  // the result is undefined, and so is `world.statsManager`.
  if (!import.meta.env.DEV || !new URLSearchParams(location.search).has('stats')) return
  const panel = disposables.keep(new StatsManager())
  panel.initialize()
  return panel
}

function connectInput(game: GameContext, input: InputHandler): void {
  const { controls, pause, autopilot, toggles, idle, view, disposables } = game
  // Handlers given by name are detached from their objects, so they must work without `this`.
  input.setHandlers({
    onCoo: game.cooing.startCooing,
    onLand: game.perch.handleLandAction,
    onPause: pause.toggle,
    // Reads the view at each press: if autoplay is on, this passes false, else true.
    onToggleAutoplay: () => autopilot.toggle(!view.isAutoplayEnabled),
    onToggleLabels: toggles.toggleStreetLabels,
    onToggleUI: idle.toggleVisibility,
    onControllerDisconnected: pause.onControllerLost,
  })
  // Passed as a function, since the game state changes after this point and a plain value would
  // stay as it was at the start.
  input.registerEventListenersWithState(() => controls.gameState)
  const device = () => ({ device: input.getLastInputDevice(), gamepad: input.getActiveGamepad() })
  // Registering returns the function that undoes it, which runs at the game's end so that rumble
  // no longer asks this game's input.
  disposables.onDispose(registerRumbleDeviceProvider(device))
}
