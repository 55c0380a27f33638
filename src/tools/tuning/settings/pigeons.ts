/*
 * Exposes the settings of the other pigeons and of wing movement. Pigeon ranges are edited in
 * place in the shared constants, while wing values are read from one material's uniforms and
 * written through the material manager.
 */
import { GameConstants } from '@/core/GameConstants'
import type { GameWorld } from '@/game/GameWorld'
import { type Accessor, at, live } from '../records'

export function npcPigeons({ pigeonManager }: GameWorld) {
  // These are references to the constants' own range objects, so writes to min and max change the
  // constants themselves.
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

/**
 * Each name must be both a uniform of the default pigeon material and a parameter the manager
 * accepts.
 */
const WING = [
  ...['flapSpeed', 'flapAmount', 'wingThreshold', 'pivotOffset', 'flapDirection', 'wingAsymmetry'],
  ...['downstrokeSharpness', 'upstrokeSharpness', 'secondaryBendAmount', 'upstrokeAmplitude', 'downstrokeAmplitude'],
  ...['flickIntensity', 'apexFlickIntensity', 'tipAmplitudeBoost', 'wingTMultiplier', 'waveDelayMultiplier'],
  ...['sweepIntensity', 'twistIntensity'],
]

export function wings({ materialManager }: GameWorld) {
  // The first material of the default pool stands for all when reading, so the pool must not be
  // empty here.
  const { uniforms } = materialManager.materialPools.defaultPigeon[0]
  const accessors = WING.map((name): [string, Accessor<number>] => [
    name,
    [() => uniforms[name].value, (value) => materialManager.updateWingParameters({ [name]: value })],
  ])
  return live(Object.fromEntries(accessors))
}
