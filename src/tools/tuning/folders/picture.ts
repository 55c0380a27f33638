/*
 * Describes the console's controls for fog, light, tone mapping and post-processing as plain data.
 * A row gives its label, the path of the value, and either a range with a step or a set of
 * choices; a row without these leaves the kind of control to the value itself. A folder's `at`
 * goes in front of the paths below it, so `fogDensity` under `visual` means `visual.fogDensity`.
 * The paths have to match the fields of the settings record, which does the reading and writing.
 */
import type { Folder } from '../../panel'

/** Tone mappings, by the numbers that three.js gives them. */
const TONE_MAPPING = { None: 0, Linear: 1, Reinhard: 2, Cineon: 3, 'ACES Filmic': 4, AgX: 6, Neutral: 7 }

/**
 * The keys are labels; the number beside the chosen one is what `postProcessing.resolutionScale`
 * receives.
 */
const RESOLUTION = { 'Full (1.0x)': 1, 'High (0.75x)': 0.75, 'Medium (0.5x)': 0.5, 'Low (0.25x)': 0.25 }

/**
 * These strings are label and value at once: the chosen one goes unchanged to `setSSAOMode`, so
 * rewording one changes what the effects are told.
 */
const SSAO_MODES = [
  ...['direct-edge-bright', 'direct-edge-bright-1', 'direct-edge-bright-2', 'direct-edge-bright-8'],
  ...['direct-edge', 'direct-edge-1', 'direct-edge-2', 'direct-edge-8'],
  ...['sao', 'standard', 'stylized', 'highlight', 'combined'],
  ...['edge-1', 'edge-2', 'edge', 'edge-8', 'edge-1-bright', 'edge-2-bright', 'edge-bright', 'edge-8-bright'],
]

/**
 * Controls the same three values as the Ground Fog folder inside Render Pipeline, with wider
 * ranges. A height of 300 can be set here, while the slider there ends at 100.
 */
export const groundFog: Folder = {
  title: 'Ground Fog',
  at: 'visual',
  isOpen: true,
  rows: [
    ['Strength', 'groundFogStrength', 0, 1, 0.01],
    ['Fog Height', 'groundFogHeight', 1, 500, 1],
    ['Ground Level Y', 'groundLevel', -500, 0, 1],
  ],
}

/**
 * Has no `at` of its own, so its inner folders name their groups from the root. Ground Fog, SSAO
 * and Window Bloom have none either and stay in the group around them: `ssaoRadius` is
 * `postProcessing.ssaoRadius`.
 */
export const renderPipeline: Folder = {
  title: 'Render Pipeline',
  isOpen: true,
  rows: [
    {
      title: 'Fog',
      at: 'visual',
      isOpen: true,
      rows: [
        ['Density', 'fogDensity', 0, 0.01, 0.0001],
        ['Gamma', 'fogBrightness', 0.5, 1.5, 0.02],
        {
          title: 'Ground Fog',
          isOpen: true,
          rows: [
            ['Strength', 'groundFogStrength', 0, 1, 0.01],
            ['Height', 'groundFogHeight', 1, 100, 1],
            ['Ground Level', 'groundLevel', -200, -100, 1],
          ],
        },
      ],
    },
    {
      title: 'Lighting',
      at: 'visual',
      isOpen: true,
      rows: [
        ['Ambient Base', 'ambientIntensity', 0, 2, 0.1],
        ['Light Scale', 'brightness', 0.5, 2, 0.05],
      ],
    },
    {
      title: 'Renderer Output',
      at: 'renderer',
      isOpen: true,
      rows: [
        ['Tone Mapping', 'toneMapping', TONE_MAPPING],
        ['Exposure', 'exposure', 0.1, 3, 0.05],
        ['Dithering', 'dithering'],
        ['Try: Linear + Dithering', '/actions.tryLinearWithDithering'],
      ],
    },
    {
      title: 'Post FX',
      at: 'postProcessing',
      isOpen: true,
      rows: [
        ['Color Pass Enabled', 'enabled'],
        ['Lightweight Gamma', 'useGammaShader'],
        ['Resolution', 'resolutionScale', RESOLUTION],
        ['Brightness', 'brightness', 0.8, 1.5, 0.02],
        ['Gamma', 'gamma', 0.7, 1.3, 0.02],
        {
          title: 'SSAO',
          isOpen: true,
          rows: [
            ['Enabled', 'ssaoEnabled'],
            ['Mode', 'ssaoMode', SSAO_MODES],
            ['Edge Highlight', 'ssaoEdgeIntensity', 0, 1.5, 0.05],
            ['Radius', 'ssaoRadius', 0.1, 2, 0.05],
            ['Intensity', 'ssaoIntensity', 0.2, 3, 0.1],
            ['Blur', 'ssaoBlur'],
            ['Half Resolution', 'ssaoHalfRes'],
          ],
        },
        {
          title: 'Window Bloom',
          isOpen: true,
          rows: [
            ['Enabled', 'windowBloomEnabled'],
            ['Strength', 'windowBloomStrength', 0, 5, 0.05],
            ['Radius', 'windowBloomRadius', 0.1, 3, 0.05],
            ['Iterations', 'windowBloomIterations', 1, 4, 1],
            ['Scale', 'windowBloomScale', 0.2, 1, 0.05],
            ['Depth Phi', 'windowBloomDepthPhi', 1, 120, 1],
          ],
        },
      ],
    },
  ],
}
