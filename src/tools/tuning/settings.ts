/*
 * Builds one record over the running game, whose groups match the paths used by the console's
 * folders. Most fields are pairs of functions that read from and write to the game's own objects,
 * so there is no second copy to keep in step. Where the game has no single place for a value, such
 * as the dithering or the base opacity of clouds, the function for that group remembers it in a
 * local variable. The accessors hold on to objects of this particular world, so another game needs
 * a new record.
 */
import { type AmbientLight, type HemisphereLight, MathUtils, type Mesh, type MeshStandardMaterial } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import { materialsOf } from '@/flight/bird/skins'
import type { CameraController } from '@/flight/camera/CameraController'
import type { TrailGeometry, TrailManager } from '@/flight/trail/TrailManager'
import { glide } from '@/flight/tuning'
import { cooEffectConfig } from '@/game/coo/cooEffectConfig'
import type { GameWorld } from '@/game/GameWorld'
import { raiseCity } from '@/world/presentation/swoop'
import { cityLook } from './cityLook'
import { at, follow, live, type Place } from './records'

/**
 * All that a document of tuning holds, by its groups. The values live in the game: whoever writes one sees it at once, and
 * whoever reads one learns what the game has now. Lengths are world units, angles radians unless a row says degrees.
 */
export function createSettings(world: GameWorld) {
  const { playerManager, cityGrid } = world
  const { playerObject: bird, cameraController: camera, trailManager: trails } = playerManager
  // Checked before any group is built, because the accessors below capture these three objects for
  // good.
  if (!bird || !camera || !trails) throw new Error('Nobody flies yet')
  const { shaders, groundFog, unread } = cityLook(cityGrid)
  const settings = {
    npc: npcPigeons(world),
    pigeon: live({
      rotationY: [
        () => MathUtils.radToDeg(bird.rotation.y),
        (degrees: number) => {
          bird.rotation.y = MathUtils.degToRad(degrees)
          // The player manager gets the new angle as well, in radians: 90 degrees arrive as about
          // 1.571.
          playerManager.syncLoadedState(bird.rotation.y)
        },
      ],
      height: at(bird.position, 'y'),
      scale: [() => bird.scale.x, (scale: number) => bird.scale.setScalar(scale)],
      baseForwardTilt: at(GameConstants.PLAYER, 'BASE_FORWARD_TILT'),
    }),
    pigeonAppearance: plumage(world, bird),
    camera: followingCamera(world, camera),
    ground: live({
      offset: raised(world, 'groundHeight'),
      pigeonHeight: at(bird.position, 'y'),
      terrainOffset: raised(world, 'terrainHeight'),
    }),
    trail: trail(trails),
    farFade: farFade(world),
    visual: live({ ...air(world), ...groundFog }),
    postProcessing: postProcessing(world),
    renderer: output(world),
    clouds: clouds(world),
    playerGlide: glideCycle(world),
    wing: wings(world),
    shaders,
    windsock: windsocks(world),
    cooRings: follow(
      () => cooEffectConfig,
      (name) => SHAPES_RINGS.has(name) && world.cooEffectManager.rebuildRings(),
    ),
  }
  return { settings, unread }
}

/**
 * Derived from the function, so a group added above is part of the type without a second
 * declaration.
 */
export type Settings = ReturnType<typeof createSettings>['settings']

/** All others are read while a coo flies. */
const SHAPES_RINGS = new Set<keyof typeof cooEffectConfig>([
  ...(['ringSpread', 'ringCount', 'ringSegments', 'ringJitter', 'ringGapProbability'] as const),
  ...(['ringThicknessBase', 'ringThicknessVariation', 'coneMinLatitude', 'coneMaxLatitude'] as const),
])

function npcPigeons({ pigeonManager }: GameWorld) {
  // These are the constants' own range objects, not copies. Writing a field changes
  // `GameConstants` itself, which outlasts this game.
  const { COUNT_RANGE, HEIGHT_RANGE, SPEED_RANGE } = GameConstants.PIGEON
  return live({
    scale: at(pigeonManager.sceneSettings, 'npcScale'),
    countMin: at(COUNT_RANGE, 'min'),
    countMax: at(COUNT_RANGE, 'max'),
    heightMin: at(HEIGHT_RANGE, 'min'),
    heightMax: at(HEIGHT_RANGE, 'max'),
    speedMin: at(SPEED_RANGE, 'min'),
    speedMax: at(SPEED_RANGE, 'max'),
  })
}

function plumage({ playerManager }: GameWorld, bird: PlayerObject) {
  // A function rather than a list, so materials are looked up at each access and those of a newly
  // worn skin are found too. The filter leaves out materials that have no roughness.
  const feathers = () =>
    materialsOf(bird).filter((material): material is MeshStandardMaterial => 'roughness' in material)
  // Reads the first material but writes to all of them, so a single write makes them equal even if
  // they differed before.
  const number = (name: 'roughness' | 'metalness' | 'emissiveIntensity'): Place<number> => [
    () => feathers()[0]?.[name],
    (value) => {
      for (const material of feathers()) material[name] = value
    },
  ]
  // `getHexString` gives six digits without the hash. Adding it yields the form that colour text
  // in a document has, such as `#102030`.
  const color = (name: 'color' | 'emissive'): Place<string> => [
    () => `#${feathers()[0]?.[name].getHexString()}`,
    (value) => {
      for (const material of feathers()) material[name].set(value)
    },
  ]
  return live({
    baseColor: color('color'),
    roughness: number('roughness'),
    metalness: number('metalness'),
    emissiveColor: color('emissive'),
    emissiveIntensity: number('emissiveIntensity'),
    swallowBlue: [
      () => playerManager.activeSkin === 'swallowBlue',
      (isWorn: boolean) => {
        // Null stands for wearing no special skin.
        playerManager.setActiveSkin(isWorn ? 'swallowBlue' : null)
        // `writeInto` skips equal values, so loading a document with the skin already worn doesn't
        // apply it again.
        playerManager.reapplyPlayerSkin()
      },
    ],
  })
}

function followingCamera({ camera }: GameWorld, controller: CameraController) {
  // Has no write function: the group can't be replaced as a whole, and assigning to it throws in
  // strict mode. Its fields can still be written, because reading hands out the game's own object.
  // The config is asked anew each time, so a replaced one is followed.
  const group = <Name extends keyof CameraController['config']>(
    name: Name,
  ): Place<CameraController['config'][Name]> => [() => controller.config[name]]
  const speed = (name: 'followSpeed' | 'lookSpeed'): Place<number> => [
    () => controller.config[name],
    (value) => {
      controller.config[name] = value
    },
  ]
  const { baseOffset } = controller
  const offset = (axis: 'x' | 'y' | 'z'): Place<number> => [
    () => baseOffset[axis],
    (value) => {
      baseOffset[axis] = value
      // The method takes all three axes, so the two that didn't change are sent again with their
      // present values.
      controller.setBaseOffset(baseOffset.x, baseOffset.y, baseOffset.z)
    },
  ]
  // Made once, so that each read of `baseOffset` returns the same record and its fields keep their
  // accessors.
  const offsets = live({ x: offset('x'), y: offset('y'), z: offset('z') })
  const limits = follow(
    () => controller.config.lookAround,
    () => controller.applyConfig(controller.config), // the controls hear of it
  )
  return live({
    followSpeed: speed('followSpeed'),
    lookSpeed: speed('lookSpeed'),
    distance: [
      () => controller.config.distance,
      (distance: number) => controller.applyConfig({ ...controller.config, distance }),
    ],
    baseOffset: [() => offsets],
    lookOffset: group('lookOffset'),
    fov: [
      () => controller.initialFov,
      (fov: number) => {
        // Adds the difference instead of assigning, which keeps whatever an effect has put on top.
        // With an initial 60 and a camera now at 66, setting 70 gives 76. The old initial value is
        // needed here, so it is replaced last.
        camera.fov += fov - controller.initialFov // also while the game is paused
        // Three.js uses a changed `fov` only after this call.
        camera.updateProjectionMatrix()
        controller.initialFov = fov
      },
    ],
    turnResponse: group('turnResponse'),
    prediction: group('prediction'),
    heightResponse: group('heightResponse'),
    damping: group('damping'),
    slowDownEffect: group('slowDownEffect'),
    lookAround: [() => limits],
    bankEffect: group('bankEffect'),
    flightLook: group('flightLook'),
  })
}

/** The city and the ground are where the dives have them, and these heights are where they rest. */
function raised({ cityGrid }: GameWorld, name: 'groundHeight' | 'terrainHeight'): Place<number> {
  // Stores the resting height, then places the city again with the offset it has at this moment,
  // so a change during a dive doesn't drop that offset.
  const write = (height: number) => {
    cityGrid[name] = height
    raiseCity(cityGrid, cityGrid._swoopOffset)
  }
  // Reads the resting height, not where a dive has taken the city.
  return [() => cityGrid[name], write]
}

/** Trails of later games begin with the constants. */
function trail(trails: TrailManager) {
  const { TRAIL } = GameConstants
  const shape = (name: keyof TrailGeometry, constant: keyof typeof TRAIL): Place<number> => [
    () => trails.getGeometrySettings()[name],
    (value) => {
      // The constant takes the value that the manager returns, not the one passed in, so both
      // agree even if the manager adjusts it.
      TRAIL[constant] = trails.setGeometrySettings({ [name]: value })[name]
    },
  ]
  return live({
    yOffset: at(TRAIL, 'Y_OFFSET'),
    backwardOffset: at(TRAIL, 'BACKWARD_OFFSET'),
    radiusScale: shape('radiusScale', 'RADIUS_SCALE'),
    radialSegments: shape('radialSegments', 'RADIAL_SEGMENTS'),
    wingRadiusRatio: shape('wingRadiusRatio', 'WING_RADIUS_RATIO'),
    minPointSpacing: shape('minPointSpacing', 'MIN_POINT_SPACING'),
  })
}

function farFade({ cityGrid }: GameWorld) {
  // Remembers all three values because `setFarFade` wants them together: setting only `start` to
  // 2000 calls it with true, 2000 and 2750. Nothing is sent before the first write.
  const fade = { enabled: true, start: 2150, end: 2750 }
  return follow(
    () => fade,
    () => cityGrid.setFarFade(fade.enabled, fade.start, fade.end),
  )
}

/** Fog, and the light on birds: `brightness` is a share of the intensities of both lights. */
function air({ scene, fogManager }: GameWorld) {
  // Both lights must be in the scene by now, since their intensities are read just below. They are
  // looked up only once.
  const ambient = scene.getObjectByProperty('isAmbientLight', true) as AmbientLight
  const sky = scene.getObjectByProperty('isHemisphereLight', true) as HemisphereLight
  // Keeps the unscaled intensities, so that brightness is never multiplied into itself. An ambient
  // of 0.8 at brightness 1.5 shines with 1.2, and brightness 1 brings back exactly 0.8.
  const base = { ambient: ambient.intensity, sky: sky.intensity, brightness: 1 }
  const shine = () => {
    ambient.intensity = base.ambient * base.brightness
    sky.intensity = base.sky * base.brightness
  }
  // A write to either the ambient base or the brightness runs `shine`, which sets both lights.
  const lights = follow(() => base, shine)
  // Returns bare accessors, not a live record, because the caller spreads them together with those
  // of the ground fog. Spreading a live record would read its values once and lose the link to the
  // game.
  return {
    fogDensity: [() => fogManager.getFogDensity(), (density: number) => fogManager.setFogDensity(density)],
    fogBrightness: [() => fogManager.getGamma(), (gamma: number) => fogManager.setGamma(gamma)],
    ambientIntensity: at(lights, 'ambient'),
    brightness: at(lights, 'brightness'),
  } as const
}

function postProcessing({ postProcessingManager: effects }: GameWorld) {
  // Reads come from the manager's fields, but writes go through its setters. A read after a write
  // therefore shows what the manager has kept.
  return live({
    enabled: [() => effects.enabled, (on: boolean) => effects.setEnabled(on)],
    useGammaShader: [() => effects.useGammaShader, (on: boolean) => effects.setUseGammaShader(on)],
    resolutionScale: [() => effects.resolutionScale, (scale: number) => effects.setResolutionScale(scale)],
    brightness: [() => effects.brightness, (brightness: number) => effects.setBrightness(brightness)],
    gamma: [() => effects.gamma, (gamma: number) => effects.setGamma(gamma)],
    ssaoEnabled: [() => effects.ssaoEnabled, (on: boolean) => effects.setSSAOEnabled(on)],
    ssaoRadius: [() => effects.ssaoRadius, (radius: number) => effects.setSSAORadius(radius)],
    ssaoIntensity: [() => effects.ssaoIntensity, (intensity: number) => effects.setSSAOIntensity(intensity)],
    ssaoBlur: [() => effects.ssaoBlur, (on: boolean) => effects.setSSAOBlur(on)],
    ssaoHalfRes: [() => effects.ssaoHalfRes, (half: boolean) => effects.setSSAOHalfRes(half)],
    ssaoMode: [() => effects.ssaoMode, (mode: string) => effects.setSSAOMode(mode)],
    ssaoEdgeIntensity: [() => effects.ssaoEdgeIntensity, (strength: number) => effects.setSSAOEdgeIntensity(strength)],
    windowBloomEnabled: [() => effects.windowBloomEnabled, (on: boolean) => effects.setWindowBloomEnabled(on)],
    windowBloomStrength: [() => effects.windowBloomStrength, (value: number) => effects.setWindowBloomStrength(value)],
    windowBloomRadius: [() => effects.windowBloomRadius, (texels: number) => effects.setWindowBloomRadius(texels)],
    windowBloomIterations: [
      () => effects.windowBloomIterations,
      (count: number) => effects.setWindowBloomIterations(count),
    ],
    windowBloomScale: [() => effects.windowBloomScale, (scale: number) => effects.setWindowBloomScale(scale)],
    windowBloomDepthPhi: [() => effects.windowBloomDepthPhi, (phi: number) => effects.setWindowBloomDepthPhi(phi)],
  })
}

function output({ renderer, scene }: GameWorld) {
  // Dithering belongs to the materials, not to the renderer, so the state of the switch is
  // remembered here.
  let isDithered = false
  const dither = (on: boolean) => {
    if (on === isDithered) return // it compiles all shaders
    isDithered = on
    scene.traverse((mesh) => {
      // A mesh has one material or an array of them; `flat` makes a list of either. Objects
      // without a material contribute nothing.
      for (const material of 'material' in mesh ? [(mesh as Mesh).material].flat() : []) {
        material.dithering = on
        // Dithering is compiled into the shader, so three.js has to be told to build the
        // material's program again.
        material.needsUpdate = true
      }
    })
  }
  // The type argument widens the field to a plain number, since three.js declares it as a narrow
  // set of constants.
  return live({
    toneMapping: at<{ toneMapping: number }, 'toneMapping'>(renderer, 'toneMapping'),
    exposure: at(renderer, 'toneMappingExposure'),
    dithering: [() => isDithered, dither],
  })
}

function clouds({ volumetricClouds: sky }: GameWorld) {
  // Only what the console reports at first: the clouds keep their own opacity until a value is
  // written.
  let baseOpacity = 0.65
  return live({
    height: [
      () => sky.cloudHeight,
      (height: number) => {
        sky.cloudHeight = height
        for (const { position } of sky.clouds.values()) {
          // The spread is centred on the height: with a height of 100 and a variation of 40,
          // clouds land between 80 and 120.
          position.y = height + MathUtils.randFloatSpread(sky.heightVariation)
        }
      },
    ],
    scale: [() => sky.cloudScale, (scale: number) => sky.setCloudScale(scale)],
    heightVariation: at(sky, 'heightVariation'),
    baseOpacity: [
      () => baseOpacity,
      (opacity: number) => {
        baseOpacity = opacity
        for (const cloud of sky.clouds.values()) cloud.baseOpacity = opacity
      },
    ],
  })
}

/** The flight reads this very record. Until a duration is set here, it draws its own. */
function glideCycle({ playerManager }: GameWorld) {
  // The player manager's settings win over the general ones. The hard threshold is taken out
  // because two others are derived from it.
  const { hardTurnThreshold, ...asItIs } = { ...glide, ...playerManager._glideSettings }
  // Values already in the settings replace the four durations, as they are spread later. A hard
  // threshold of 0.6 gives a turn threshold of 0.6 and a soft one of 0.3.
  const cycle = {
    flapDurationMin: 4.3, // s
    flapDurationMax: 8,
    glideDurationMin: 2.2,
    glideDurationMax: 5,
    ...asItIs,
    turnThreshold: hardTurnThreshold,
    hardTurnThreshold,
    softTurnThreshold: hardTurnThreshold / 2,
  }
  // Must be this same object, not a copy: later writes change `cycle`, and the flight sees them
  // through this reference.
  playerManager._glideSettings = cycle
  // The limits are read at each draw, so one installed function also serves later changes. For
  // `flap` it uses `flapDurationMin` and `flapDurationMax`.
  const draw = (phase: 'flap' | 'glide') => () =>
    MathUtils.randFloat(cycle[`${phase}DurationMin`], cycle[`${phase}DurationMax`])
  const record = follow(
    () => cycle,
    (name) => {
      // Either end of the range replaces the draw for its own phase only; the other phase keeps
      // the one it has.
      if (name.startsWith('flapDuration')) playerManager._randomFlapDuration = draw('flap')
      if (name.startsWith('glideDuration')) playerManager._randomGlideDuration = draw('glide')
    },
  )
  // The lock is stored in the player manager, not in `cycle`, so `follow` doesn't know it. It has
  // to be enumerable, or `Object.keys` would miss it and documents would neither save nor load it.
  return Object.defineProperty(record, 'lockGlide', {
    get: () => playerManager._glideLocked,
    set(isLocked) {
      playerManager._glideLocked = isLocked
    },
    enumerable: true,
  })
}

/**
 * Each name is at once a field of the `wing` group, a uniform to read and a parameter to write.
 */
const WING = [
  ...['flapSpeed', 'flapAmount', 'wingThreshold', 'pivotOffset', 'flapDirection', 'wingAsymmetry'],
  ...['downstrokeSharpness', 'upstrokeSharpness', 'secondaryBendAmount', 'upstrokeAmplitude', 'downstrokeAmplitude'],
  ...['flickIntensity', 'apexFlickIntensity', 'tipAmplitudeBoost', 'wingTMultiplier', 'waveDelayMultiplier'],
  ...['sweepIntensity', 'twistIntensity'],
]

function wings({ materialManager }: GameWorld) {
  // The first material of the pool serves for reading; writes go through the manager, one
  // parameter at a time.
  const { uniforms } = materialManager.materialPools.defaultPigeon[0]
  const places = WING.map((name): [string, Place<number>] => [
    name,
    [() => uniforms[name].value, (value) => materialManager.updateWingParameters({ [name]: value })],
  ])
  return live(Object.fromEntries(places))
}

function windsocks({ cityGrid: { windsockManager: socks } }: GameWorld) {
  // With an empty group, windsock values in a document are ignored as unknown names, so it still
  // loads.
  if (!socks) return {}
  const { container } = socks
  // Keeps the uniform objects and not their numbers, so that `value` is current at each read.
  const { size, cullDistance } = container.material.uniforms
  return live({
    enabled: [() => container.visible, (on: boolean) => socks.setEnabled(on)],
    scale: [() => size.value as number, (scale: number) => socks.setScale(scale)],
    yOffset: at(container.position, 'y'), // above the ground
    cullDistance: [() => cullDistance.value as number, (distance: number) => socks.setCullDistance(distance)],
  })
}
