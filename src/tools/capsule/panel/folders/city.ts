import type { Folder } from '../../../panel'

const { PI } = Math

export const cityscape: Folder = {
  title: 'Cityscape',
  rows: [
    ['X', 'cityscapeX', -200, 200, 0.5],
    ['Y', 'cityscapeY', -200, 200, 0.5],
    ['Z', 'cityscapeZ', -500, 10, 0.5],
    ['Scale', 'cityscapeScale', 0.001, 1, 0.001],
    ['Rotation Y', 'cityscapeRotation', -4 * PI, 4 * PI, 0.05],
    ['Rotation X', 'cityscapeRotationX', -4 * PI, 4 * PI, 0.05],
    ['Rotation Z', 'cityscapeRotationZ', -4 * PI, 4 * PI, 0.05],
    ['Base Color', 'cityscapeColor'],
    ['Tip Color', 'cityscapeTipColor'],
    ['Gradient Power', 'cityscapeGradientPower', 0.1, 5, 0.1],
    ['Variation', 'cityscapeVariation', 0, 1, 0.05],
    ['Specular', 'cityscapeSpecular', 0, 3, 0.1],
    ['Rim', 'cityscapeRim', 0, 1, 0.05],
    ['Opacity', 'cityscapeOpacity', 0, 1, 0.01],
    ['Sun X', 'cityscapeSunX', -1, 1, 0.05],
    ['Sun Y', 'cityscapeSunY', 0, 1.5, 0.05],
    ['Sun Z', 'cityscapeSunZ', -1, 1, 0.05],
    {
      title: 'Color Grading',
      rows: [
        ['Hue Shift', 'cityscapeHue', -0.5, 0.5, 0.01],
        ['Saturation', 'cityscapeSaturation', -1, 2, 0.05],
        ['Brightness', 'cityscapeBrightness', -0.5, 0.5, 0.01],
        ['Contrast', 'cityscapeContrast', -1, 1, 0.05],
      ],
    },
    {
      title: 'Distance Fade',
      rows: [
        ['Strength', 'distanceFadeStrength', 0, 1, 0.05],
        ['Near', 'distanceFadeNear', 0, 500, 5],
        ['Far', 'distanceFadeFar', 0, 1000, 5],
        ['Power', 'distanceFadePower', 0.1, 5, 0.1],
        ['Reverse', 'distanceFadeReverse'],
      ],
    },
    {
      title: 'Cel Shading',
      rows: [
        ['Enable', 'celShadingEnabled'],
        ['Levels', 'celShadingLevels', 2, 8, 1],
        ['Smoothness', 'celShadingSmooth', 0, 1, 0.01],
        ['Specular Cutoff', 'celShadingSpecularCut', 0, 1, 0.01],
      ],
    },
  ],
}

export const buildingWindows: Folder = {
  title: 'Building Windows',
  rows: [
    ['Enable', 'windowsEnabled'],
    ['Density', 'windowScale', 0.01, 2, 0.01],
    ['Size', 'windowSize', 0.5, 2, 0.1],
    ['H/W Ratio', 'windowAspect', 0.5, 4, 0.1],
    ['Opacity', 'windowOpacity', 0, 1, 0.05],
    ['Shininess', 'windowShininess', 0, 3, 0.05],
    ['Reflectivity', 'windowReflectivity', 0, 1, 0.05],
    ['Coverage', 'windowCoverage', 0, 1, 0.05],
    ['Warmth', 'windowWarmth', 0, 1, 0.05],
    ['Warm Color', 'windowWarmColor'],
    ['Warm Intensity', 'windowWarmIntensity', 0, 3, 0.05],
  ],
}

export const treePosition: Folder = {
  title: 'Tree Position',
  rows: [
    ['X', 'treeX', -10, 10, 0.1],
    ['Y', 'treeY', -10, 5, 0.1],
    ['Z', 'treeZ', -20, 5, 0.1],
    ['Scale', 'treeScale', 0.001, 1, 0.001],
    ['Rotation', 'treeRotation', -PI, PI, 0.05],
  ],
}

export const terrain: Folder = {
  title: 'Terrain',
  rows: [
    ['Show', 'showTerrain'],
    ['Color 1 (Sage)', 'terrainColor1'],
    ['Color 2 (Cool)', 'terrainColor2'],
    ['Color 3 (Neutral)', 'terrainColor3'],
    ['Patch Strength', 'terrainPatchStrength', 0, 0.3, 0.01],
    ['Detail Strength', 'terrainDetailStrength', 0, 0.2, 0.01],
  ],
}

export const proceduralTrees: Folder = {
  title: 'Procedural Trees',
  rows: [
    ['Show', 'showProceduralTrees'],
    ['Canopy Base', 'treeCanopyBase'],
    ['Canopy Tip', 'treeCanopyTip'],
    ['Trunk Color', 'treeTrunkColor'],
    ['Trunk Highlight', 'treeTrunkHighlight'],
    ['Wind Speed', 'treeWindSpeed', 0, 2, 0.05],
  ],
}
