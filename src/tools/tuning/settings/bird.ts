/*
 * Builds the tuning records for the player's bird: its pose, its feathers, its flap and glide
 * rhythm and its trail. A record pairs a name with a getter and often a setter, which work
 * directly on the bird, the player manager, the trail manager or the constants. Almost nothing is
 * copied, so a read shows what the game holds at that moment. The exception is the glide cycle,
 * which is merged into a new object that then replaces the manager's own.
 */
import { MathUtils, type MeshStandardMaterial } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import { materialsOf } from '@/flight/bird/skins'
import type { TrailGeometry, TrailManager } from '@/flight/trail/TrailManager'
import { glide } from '@/flight/tuning'
import type { GameWorld } from '@/game/GameWorld'
import { type Accessor, at, follow, live } from '../records'

export function body({ playerManager }: GameWorld, bird: PlayerObject) {
  return live({
    rotationY: [
      () => MathUtils.radToDeg(bird.rotation.y),
      (degrees: number) => {
        // Rows show degrees while three.js and the manager take radians, so 90 is stored and
        // passed on as about 1.571.
        bird.rotation.y = MathUtils.degToRad(degrees)
        playerManager.syncLoadedState(bird.rotation.y)
      },
    ],
    height: at(bird.position, 'y'),
    scale: [() => bird.scale.x, (scale: number) => bird.scale.setScalar(scale)],
    baseForwardTilt: at(GameConstants.PLAYER, 'BASE_FORWARD_TILT'),
  })
}

export function plumage({ playerManager }: GameWorld, bird: PlayerObject) {
  // Looked up again at each read and write instead of being kept, since the skin can change in
  // between. Materials without roughness, such as basic ones, are left out.
  const feathers = () =>
    materialsOf(bird).filter((material): material is MeshStandardMaterial => 'roughness' in material)
  // The first feather material speaks for all when reading, and a write makes them equal.
  const number = (name: 'roughness' | 'metalness' | 'emissiveIntensity'): Accessor<number> => [
    () => feathers()[0]?.[name],
    (value) => {
      for (const material of feathers()) material[name] = value
    },
  ]
  const color = (name: 'color' | 'emissive'): Accessor<string> => [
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
        // The choice has to be stored first, because the reapply is not told which skin to use.
        // Switching off stores null, whichever skin was worn before.
        playerManager.setActiveSkin(isWorn ? 'swallowBlue' : null)
        playerManager.reapplyPlayerSkin()
      },
    ],
  })
}

/**
 * Settings of flapping and gliding. The flight reads this record, but chooses durations itself until one is set here.
 */
export function glideCycle({ playerManager }: GameWorld) {
  // Settings already on the manager win over the defaults. The hard threshold is taken out because
  // three thresholds are derived from it below.
  const { hardTurnThreshold, ...asItIs } = { ...glide, ...playerManager._glideSettings }
  // The order of the spread matters: durations found in the merged settings replace the four given
  // here, while the thresholds after it replace any found there. A hard threshold of 0.4 gives a
  // soft one of 0.2, computed once.
  const cycle = {
    flapDurationMin: 4.3, // seconds, as all durations
    flapDurationMax: 8,
    glideDurationMin: 2.2,
    glideDurationMax: 5,
    ...asItIs,
    turnThreshold: hardTurnThreshold,
    hardTurnThreshold,
    softTurnThreshold: hardTurnThreshold / 2,
  }
  playerManager._glideSettings = cycle
  // The bounds are looked up at each draw, so a later change of either counts without a new
  // function. With 4.3 and 8, a flap phase lasts between 4.3 and 8 seconds.
  const draw = (phase: 'flap' | 'glide') => () =>
    MathUtils.randFloat(cycle[`${phase}DurationMin`], cycle[`${phase}DurationMax`])
  const record = follow(
    () => cycle,
    (name) => {
      if (name.startsWith('flapDuration')) playerManager._randomFlapDuration = draw('flap')
      if (name.startsWith('glideDuration')) playerManager._randomGlideDuration = draw('glide')
    },
  )
  // The lock lives on the manager and not in the cycle, so it is added by hand. Properties defined
  // this way are hidden from listings unless marked enumerable.
  return Object.defineProperty(record, 'lockGlide', {
    get: () => playerManager._glideLocked,
    set(isLocked) {
      playerManager._glideLocked = isLocked
    },
    enumerable: true,
  })
}

/** Settings of the trail. They are also written into the constants, for the trails of later games. */
export function trail(trails: TrailManager) {
  const { TRAIL } = GameConstants
  const shape = (name: keyof TrailGeometry, constant: keyof typeof TRAIL): Accessor<number> => [
    () => trails.getGeometrySettings()[name],
    (value) => {
      // Stores what the manager returns instead of the requested value, so that the constant
      // agrees with the geometry in use.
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
