import type { Folder } from '../../../panel'

const { PI } = Math

export const pigeonSilhouette: Folder = {
  title: 'Pigeon Silhouette',
  rows: [
    ['VTuber Look', 'pigeonSilhouetteVtuberLook'],
    ['Base Color', 'pigeonSilhouetteBaseColor'],
    ['Roughness', 'pigeonSilhouetteRoughness', 0, 1, 0.01],
    ['Metalness', 'pigeonSilhouetteMetalness', 0, 1, 0.01],
    ['Emissive', 'pigeonSilhouetteEmissive'],
    ['Rim Color', 'pigeonSilhouetteRimColor'],
    ['Rim Strength', 'pigeonSilhouetteRimStrength', 0, 3, 0.01],
    ['Rim Power', 'pigeonSilhouetteRimPower', 0.5, 10, 0.01],
    ['Rim Angle', 'pigeonSilhouetteRimAngle', -180, 180, 1],
    ['Ambient Color', 'pigeonSilhouetteAmbientColor'],
    ['Ambient Int', 'pigeonSilhouetteAmbientIntensity', 0, 3, 0.01],
    ['Key Color', 'pigeonSilhouetteKeyColor'],
    ['Key Int', 'pigeonSilhouetteKeyIntensity', 0, 4, 0.01],
    ['Key X', 'pigeonSilhouetteKeyX', -10, 10, 0.1],
    ['Key Y', 'pigeonSilhouetteKeyY', -10, 10, 0.1],
    ['Key Z', 'pigeonSilhouetteKeyZ', -10, 10, 0.1],
    ['X', 'pigeonSilhouetteX', -20, 20, 0.1],
    ['Y', 'pigeonSilhouetteY', -50, 20, 0.1],
    ['Z', 'pigeonSilhouetteZ', -20, 20, 0.1],
    ['Scale', 'pigeonSilhouetteScale', 0.1, 30, 0.01],
    ['Rotation X', 'pigeonSilhouetteRotX', -PI, PI, 0.01],
    ['Rotation', 'pigeonSilhouetteRotY', -PI, PI, 0.05],
    ['Color', 'pigeonSilhouetteColor'],
    ['Glow', 'pigeonSilhouetteGlow'],
    ['Glow Size', 'pigeonSilhouetteGlowSize', 1, 6, 0.1],
    ['Glow Color', 'pigeonSilhouetteGlowColor'],
    ['Glow Intensity', 'pigeonSilhouetteGlowIntensity', 0, 1, 0.05],
    ['Body Tint', 'pigeonBodyTintEnabled'],
    ['Body Color', 'pigeonBodyTintColor'],
    ['Body Min Y', 'pigeonBodyTintMinY', -2, 2, 0.01],
    ['Body Max Y', 'pigeonBodyTintMaxY', -2, 2, 0.01],
    ['Body Blend', 'pigeonBodyTintBlend', 0, 0.5, 0.005],
    ['Move Left (View)', '/actions.pigeonSilhouetteLeft'],
    ['Move Right (View)', '/actions.pigeonSilhouetteRight'],
    ['Move Right Big', '/actions.pigeonSilhouetteFarRight'],
    ['Swap Model', '/actions.swapPigeonSilhouette'],
  ],
}

export const flyingPigeon: Folder = {
  title: 'Flying Pigeon',
  rows: [
    ['X', 'flyingPigeonX', -5, 5, 0.1],
    ['Y', 'flyingPigeonY', -5, 5, 0.1],
    ['Z', 'flyingPigeonZ', -5, 5, 0.1],
    ['Scale', 'flyingPigeonScale', 0.1, 15, 0.1],
    ['Rotation X', 'flyingPigeonRotX', -PI, PI, 0.05],
    ['Rotation Y', 'flyingPigeonRotY', -PI, PI, 0.05],
    ['Rotation Z', 'flyingPigeonRotZ', -PI, PI, 0.05],
    ['Wing Frame', 'flyingPigeonFrame', 0, 1, 0.01],
    ['Color', 'flyingPigeonColor'],
    ['Roughness', 'flyingPigeonRoughness', 0, 1, 0.05],
    ['Show Coo', 'showFlyingPigeonCoo'],
    ['Coo Offset X', 'flyingPigeonCooOffsetX', -5, 5, 0.05],
    ['Coo Offset Y', 'flyingPigeonCooOffsetY', -5, 5, 0.05],
    ['Coo Offset Z', 'flyingPigeonCooOffsetZ', -5, 5, 0.05],
    ['Coo Rot X', 'flyingPigeonCooRotX', -PI, PI, 0.05],
    ['Coo Rot Y', 'flyingPigeonCooRotY', -PI, PI, 0.05],
    ['Coo Rot Z', 'flyingPigeonCooRotZ', -PI, PI, 0.05],
    ['Coo Layer Spread', 'flyingPigeonCooSpread', 0, 10, 0.1],
    ['Coo Size', 'flyingPigeonCooSize', 0.1, 10, 0.1],
    ['Coo Color', 'flyingPigeonCooColor'],
    ['Coo Opacity', 'flyingPigeonCooOpacity', 0, 1, 0.05],
    ['Move Left (View)', '/actions.flyingPigeonLeft'],
    ['Move Right (View)', '/actions.flyingPigeonRight'],
    ['Move Right Big', '/actions.flyingPigeonFarRight'],
  ],
}

export const flockBehind: Folder = {
  title: 'Pigeons: Background',
  rows: [
    ['Show', 'showPigeons'],
    {
      isSlow: true,
      rows: [
        ['Count', 'pigeonCount', 0, 90, 1],
        ['Scale', 'pigeonScale', 0.05, 1, 0.01],
        ['X', 'pigeonX', -20, 20, 0.5],
        ['Y', 'pigeonY', -10, 20, 0.5],
        ['Z', 'pigeonZ', -20, 5, 0.5],
        ['Spread X', 'pigeonSpreadX', 1, 30, 1],
        ['Spread Y', 'pigeonSpreadY', 1, 20, 1],
        ['Spread Z', 'pigeonSpreadZ', 1, 20, 1],
        ['Seed', 'pigeonSeed', 0, 9999, 1],
      ],
    },
  ],
}

export const flockBeforeSigns: Folder = {
  title: 'Pigeons: Foreground',
  rows: [
    ['Show', 'showForegroundPigeons'],
    {
      isSlow: true,
      rows: [
        ['Count', 'fgPigeonCount', 0, 60, 1],
        ['Scale', 'fgPigeonScale', 0.1, 1.5, 0.01],
        ['X', 'fgPigeonX', -20, 20, 0.5],
        ['Y', 'fgPigeonY', -10, 20, 0.5],
        ['Z', 'fgPigeonZ', -10, 10, 0.5],
        ['Spread X', 'fgPigeonSpreadX', 1, 30, 1],
        ['Spread Y', 'fgPigeonSpreadY', 1, 20, 1],
        ['Spread Z', 'fgPigeonSpreadZ', 1, 10, 1],
        ['Seed', 'fgPigeonSeed', 0, 9999, 1],
      ],
    },
  ],
}

export const closeFlock: Folder = {
  title: 'Pigeons: Close',
  rows: [
    ['Show', 'showClosePigeons'],
    {
      isSlow: true,
      rows: [
        ['Count', 'closePigeonCount', 0, 30, 1],
        ['Scale', 'closePigeonScale', 0.2, 2, 0.01],
        ['X', 'closePigeonX', -20, 20, 0.5],
        ['Y', 'closePigeonY', -10, 10, 0.5],
        ['Z', 'closePigeonZ', -5, 5, 0.5],
        ['Spread X', 'closePigeonSpreadX', 1, 30, 1],
        ['Spread Y', 'closePigeonSpreadY', 1, 10, 1],
        ['Spread Z', 'closePigeonSpreadZ', 1, 5, 1],
        ['Seed', 'closePigeonSeed', 0, 9999, 1],
      ],
    },
  ],
}

export const wires: Folder = {
  title: 'Wires',
  rows: [
    ['Show', 'showWires'],
    {
      isSlow: true,
      rows: [
        ['X', 'wiresX', -20, 20, 0.5],
        ['Y', 'wiresY', -10, 20, 0.5],
        ['Z', 'wiresZ', -30, 5, 0.5],
        ['Sag', 'wiresSag', 0.1, 3, 0.1],
      ],
    },
  ],
}

export const perchWire: Folder = {
  title: 'Perch Wire',
  rows: [
    ['Show', 'showPerchWire'],
    {
      isSlow: true,
      rows: [
        ['Y', 'perchWireY', -5, 5, 0.01],
        ['Z', 'perchWireZ', -5, 5, 0.1],
        ['Sag', 'perchWireSag', 0, 2, 0.05],
        ['Thickness', 'perchWireRadius', 0.005, 0.1, 0.005],
      ],
    },
    ['Color', 'perchWireColor'],
  ],
}

export const perchedPigeons: Folder = {
  title: 'Perched Pigeons',
  rows: [
    ['Show', 'showPerchedPigeons'],
    {
      isSlow: true,
      rows: [
        ['Count', 'perchedPigeonCount', 0, 60, 1],
        ['Scale', 'perchedPigeonScale', 0.01, 2, 0.01],
      ],
    },
    ['Color', 'perchedPigeonColor'],
    {
      isSlow: true,
      rows: [
        ['Offset Y', 'perchedPigeonOffsetY', -1, 1, 0.01],
        ['Rotation Y', 'perchedPigeonRotY', -PI, PI, 0.05],
        ['T Min', 'perchedPigeonTMin', 0, 1, 0.01],
        ['T Max', 'perchedPigeonTMax', 0, 1, 0.01],
        ['Cluster', 'perchedPigeonCluster', 0, 1, 0.01],
        ['Cluster Gap', 'perchedPigeonClusterGap', 0, 0.2, 0.005],
        ['Seed', 'perchedPigeonSeed', 1, 999, 1],
      ],
    },
  ],
}
