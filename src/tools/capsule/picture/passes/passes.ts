/*
 * Describes the picture's passes as plain data, without building or drawing them. An entry joins
 * GLSL sources into one fragment shader, names the boolean parameter that switches it, and names
 * the parameters its shader reads. The switch and the parameters are held as keys of
 * `CapsuleParams`, so a misspelt name does not compile.
 */
import type { CapsuleParams } from '../../params/capsuleParams'
import distanceFade from '../distanceFade.glsl?raw'
import colors from './colors.frag.glsl?raw'
import depth from './depth.glsl?raw'
import edges from './edges.frag.glsl?raw'
import focus from './focus.frag.glsl?raw'
import frame from './frame.frag.glsl?raw'
import fringes from './fringes.frag.glsl?raw'
import grain from './grain.frag.glsl?raw'
import reflections from './reflections.frag.glsl?raw'
import vignette from './vignette.frag.glsl?raw'
import windowGlow from './windowGlow.frag.glsl?raw'

type Key = keyof CapsuleParams
/**
 * Keeps just the keys of boolean parameters. The others become `never`, which drops out of the
 * union when the mapped type is indexed with `Key`.
 */
type Switch = { [K in Key]: CapsuleParams[K] extends boolean ? K : never }[Key]

export interface PassOptions {
  /**
   * The whole source. Shared pieces stand in front of the shader's own code, since GLSL needs a
   * name declared before its use.
   */
  readonly fragmentShader: string
  /**
   * The name of the switch, not its value, so the entry stays the same while the parameter
   * changes.
   */
  readonly isOn: Switch
  /** Parameters that the shader knows by the same names. */
  readonly params: readonly Key[]
}

/** The first pass. It reads the drawn scene, and passes it on unchanged when outlines are off. */
export const edgePass: PassOptions = {
  fragmentShader: depth + distanceFade + edges,
  isOn: 'enablePostprocessing',
  params: [
    'edgeEnabled',
    'edgeBuildingStrength',
    'edgeDarken',
    'edgeColor',
    'edgeThickness',
    'edgeNormalStrength',
    'edgeSceneStrength',
    'sceneEdgesPigeonsOnly',
    'sceneEdgeDarken',
    'sceneEdgeColor',
    'sceneEdgeThickness',
    'sceneEdgeNormalStrength',
    'distanceFadeStrength',
    'distanceFadeNear',
    'distanceFadeFar',
    'distanceFadePower',
    'distanceFadeReverse',
  ],
}

/**
 * Not part of `finishingPasses`, so its place among the passes is not settled by that list.
 */
export const ssrPass: PassOptions = {
  fragmentShader: depth + reflections,
  isOn: 'ssrEnabled',
  params: ['ssrStrength', 'ssrThickness'],
}

/** The passes after the bloom, in their order. */
export const finishingPasses: readonly PassOptions[] = [
  { fragmentShader: windowGlow, isOn: 'windowBloomEnabled', params: ['windowBloomStrength'] },
  {
    fragmentShader: depth + focus,
    isOn: 'dofEnabled',
    params: ['dofFocusDistance', 'dofAperture', 'dofMaxBlur'],
  },
  { fragmentShader: vignette, isOn: 'vignetteEnabled', params: ['vignetteOffset', 'vignetteDarkness'] },
  { fragmentShader: colors, isOn: 'colorCorrectionEnabled', params: ['brightness', 'contrast', 'saturation'] },
  { fragmentShader: fringes, isOn: 'chromaticAberrationEnabled', params: ['chromaticAberrationStrength'] },
  { fragmentShader: grain, isOn: 'filmGrainEnabled', params: ['filmGrainIntensity'] },
  { fragmentShader: frame, isOn: 'frameEnabled', params: ['frameBorderWidth', 'frameCornerRadius', 'frameColor'] },
]
