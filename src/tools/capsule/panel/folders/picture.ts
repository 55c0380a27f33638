import type { Folder } from '../../../panel'

export const postprocessing: Folder = {
  title: 'Postprocessing',
  rows: [
    ['Enable', 'enablePostprocessing'],
    {
      title: 'Edge Outline',
      rows: [
        ['Enable', 'edgeEnabled'],
        {
          title: 'Building Edges',
          rows: [
            ['Strength', 'edgeBuildingStrength', 0, 2, 0.01],
            ['Dark Outlines', 'edgeDarken'],
            ['Color', 'edgeColor'],
            ['Thickness', 'edgeThickness', 0.5, 5, 0.1],
            ['Normal Intensity', 'edgeNormalStrength', 0, 2, 0.05],
          ],
        },
        {
          title: 'Scene Edges',
          rows: [
            ['Strength', 'edgeSceneStrength', 0, 2, 0.01],
            ['Pigeons Only', 'sceneEdgesPigeonsOnly'],
            ['Dark Outlines', 'sceneEdgeDarken'],
            ['Color', 'sceneEdgeColor'],
            ['Thickness', 'sceneEdgeThickness', 0.5, 5, 0.1],
            ['Normal Intensity', 'sceneEdgeNormalStrength', 0, 2, 0.05],
          ],
        },
      ],
    },
    {
      title: 'Bloom',
      rows: [
        ['Enable', 'bloomEnabled'],
        ['Strength', 'bloomStrength', 0, 2, 0.01],
        ['Radius', 'bloomRadius', 0, 2, 0.01],
        ['Threshold', 'bloomThreshold', 0, 1, 0.01],
      ],
    },
    {
      title: 'Window Bloom',
      rows: [
        ['Enable', 'windowBloomEnabled'],
        ['Strength', 'windowBloomStrength', 0, 2, 0.01],
        ['Radius', 'windowBloomRadius', 0, 20, 0.1],
      ],
    },
    {
      title: 'Vignette',
      rows: [
        ['Enable', 'vignetteEnabled'],
        ['Offset', 'vignetteOffset', 0.5, 2, 0.01],
        ['Darkness', 'vignetteDarkness', 0, 2, 0.01],
      ],
    },
    {
      title: 'Color Correction',
      rows: [
        ['Enable', 'colorCorrectionEnabled'],
        ['Brightness', 'brightness', -0.5, 0.5, 0.01],
        ['Contrast', 'contrast', -0.5, 0.5, 0.01],
        ['Saturation', 'saturation', -1, 1, 0.01],
      ],
    },
    {
      title: 'Chromatic Aberration',
      rows: [
        ['Enable', 'chromaticAberrationEnabled'],
        ['Strength', 'chromaticAberrationStrength', 0, 0.02, 0.001],
      ],
    },
    {
      title: 'Film Grain',
      rows: [
        ['Enable', 'filmGrainEnabled'],
        ['Intensity', 'filmGrainIntensity', 0, 0.5, 0.01],
      ],
    },
    {
      title: 'Screen-Space Reflections',
      rows: [
        ['Enable', 'ssrEnabled'],
        ['Strength', 'ssrStrength', 0, 1, 0.01],
        ['Thickness', 'ssrThickness', 0.1, 2, 0.05],
      ],
    },
    {
      title: 'Depth of Field',
      rows: [
        ['Enable', 'dofEnabled'],
        ['Focus Distance', 'dofFocusDistance', 0.5, 50, 0.1],
        ['Aperture', 'dofAperture', 0.0001, 0.01, 0.0001],
        ['Max Blur', 'dofMaxBlur', 1, 20, 0.5],
      ],
    },
    {
      title: 'Frame Border',
      rows: [
        ['Enable', 'frameEnabled'],
        ['Border Width', 'frameBorderWidth', 0, 0.15, 0.005],
        ['Corner Radius', 'frameCornerRadius', 0, 0.2, 0.005],
        ['Color', 'frameColor'],
      ],
    },
    {
      title: 'Pathtracing',
      rows: [
        ['Enable', 'pathtracingEnabled'],
        { isLive: true, rows: [['Samples', '/pathTracing.pathtracingSamples']] },
        ['Reset Accumulation', '/pathTracing.resetPathtracing'],
      ],
    },
  ],
}
