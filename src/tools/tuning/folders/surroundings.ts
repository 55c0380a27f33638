/*
 * Describes the controls for terrain, clouds, windsocks, screen effects and performance switches
 * as plain data. Value paths are joined to the folder's `at`, while paths that begin with
 * `/actions.` name something to run instead of a value. Some values have a control in two folders,
 * and both then change the same field.
 */
import type { Folder } from '../../panel'

/**
 * The chosen string itself becomes `screen.vignetteMode`.
 */
const SCREEN_EFFECTS = ['vignette', 'dof', 'dof-light', 'tilt-shift', 'sepia', 'crt', 'none']

/**
 * A change to one row sends all three values to the city together.
 */
export const tileEdgeFade: Folder = {
  title: '🌫️ Tile Edge Fade',
  at: 'farFade',
  rows: [
    ['Enabled', 'enabled'],
    ['Fade Start', 'start', 400, 2500, 50],
    ['Fade End', 'end', 600, 3000, 50],
  ],
}

/**
 * Has no `at`, because its rows reach into two groups, `shaders` and `ground`, and so spell out
 * their paths.
 */
export const terrainDisplacement: Folder = {
  title: '🏔️ TERRAIN DISPLACEMENT',
  isOpen: true,
  rows: [
    ['Displacement Intensity', 'shaders.displacement.intensity', 0, 3, 0.05],
    ['🔲 Flat (0x)', '/actions.flat'],
    ['🏔️ Normal (1x)', '/actions.normal'],
    ['⛰️ Exaggerated (2x)', '/actions.exaggerated'],
    ['🗻 Extreme (3x)', '/actions.extreme'],
    {
      title: 'Advanced',
      isOpen: true,
      rows: [['Terrain Y Offset', 'ground.terrainOffset', -500, 0, 1]],
    },
  ],
}

export const windsocks: Folder = {
  title: '🎏 Windsock Settings',
  at: 'windsock',
  rows: [
    ['Enabled', 'enabled'],
    ['Scale', 'scale', 0.1, 3, 0.1],
    ['Y Offset', 'yOffset', 0, 300, 10],
    ['Cull Distance', 'cullDistance', 500, 20000, 500],
    ['Update Interval', 'updateInterval', 1, 10, 1],
  ],
}

/**
 * Terrain Y Offset is also under Terrain Displacement, in steps of 1. A value of -103 set there
 * falls between the steps of 5 here.
 */
export const groundDistance: Folder = {
  title: 'Ground / Map Distance',
  at: 'ground',
  isOpen: true,
  rows: [
    ['Ground Y Offset', 'offset', -500, 0, 5],
    ['Terrain Y Offset', 'terrainOffset', -500, 0, 5],
    ['Pigeon Flight Height', 'pigeonHeight', 50, 300, 5],
    ['Show Distance', '/actions.showDistance'],
  ],
}

/**
 * Moving Cloud Height also scatters the present clouds anew, within Height Variation.
 */
export const clouds: Folder = {
  title: 'Cloud Settings',
  at: 'clouds',
  rows: [
    ['Cloud Height', 'height', 0, 200, 1],
    ['Cloud Scale', 'scale', 50, 500, 10],
    ['Height Variation', 'heightVariation', 0, 100, 5],
    ['Base Opacity', 'baseOpacity', 0, 1, 0.05],
  ],
}

export const screenEffects: Folder = {
  title: 'Screen Effects',
  at: 'screen',
  rows: [['Vignette Mode', 'vignetteMode', SCREEN_EFFECTS]],
}

/**
 * A switch in the default preset needs a row here, or an entry in the test's list of uncontrolled
 * values, as `enableAutoplay` has.
 */
export const performanceToggles: Folder = {
  title: 'Performance Toggles',
  at: 'performanceToggles',
  rows: [
    ['Fog', 'enableFog'],
    ['Rain', 'enableRain'],
    ['Flocking AI', 'enableFlocking'],
    ['City Shaders', 'enableCityShaderUpdates'],
    ['Player Trail', 'enablePlayerTrail'],
    ['Pickup Animations', 'enablePickupAnimations'],
    ['NPC Animations', 'enableNPCAnimations'],
    ['Coo Effects', 'enableCooEffects'],
    ['HTML Texts', 'enableHtmlTexts'],
    ['Street Labels', 'enableStreetLabels'],
    ['Edge Barrier', 'enableEdgeBarrier'],
    ['Volumetric Clouds', 'enableVolumetricClouds'],
    ['Player Animations', 'enablePlayerAnimations'],
    ['Audio Effects', 'enableAudioEffects'],
    ['HTML Text Updates', 'enableHtmlTextUpdates'],
  ],
}
