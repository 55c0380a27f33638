import type { Folder } from '../../panel'
import { debugCheats, exportImport, liveInfo, quickActions, textureCompare } from './actions'
import { cameraControls, flightCameraQuick } from './camera'
import { clueTesting, cooEffect, cooRings } from './coo'
import { groundFog, renderPipeline } from './picture'
import { npcPigeons, npcWings, pigeonAppearance, pigeonControls, playerGlide, speedControls, trail } from './pigeons'
import { cityscapeMatch, shaderSettings } from './surfaces'
import {
  clouds,
  groundDistance,
  performanceToggles,
  screenEffects,
  terrainDisplacement,
  tileEdgeFade,
  windsocks,
} from './surroundings'

/** All that the tuning console shows, from top to bottom. */
export const consoleFolders: readonly Folder[] = [
  textureCompare,
  npcPigeons,
  cooRings,
  flightCameraQuick,
  tileEdgeFade,
  groundFog,
  playerGlide,
  terrainDisplacement,
  speedControls,
  windsocks,
  clueTesting,
  cooEffect,
  pigeonControls,
  pigeonAppearance,
  cameraControls,
  trail,
  groundDistance,
  renderPipeline,
  clouds,
  npcWings,
  shaderSettings,
  screenEffects,
  performanceToggles,
  exportImport,
  quickActions,
  debugCheats,
  cityscapeMatch,
  liveInfo,
]
