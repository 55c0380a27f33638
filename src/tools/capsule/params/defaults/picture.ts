/** Defaults of the postprocessing. */
export const pictureDefaults = {
  enablePostprocessing: true,
  pathtracingEnabled: false,

  // Outlines of buildings, then of everything else
  edgeEnabled: true,
  edgeBuildingStrength: 0.5,
  edgeDarken: false, // false: outlines are brighter than the picture
  edgeColor: '#000000',
  edgeThickness: 1, // pixels
  edgeNormalStrength: 0.5,
  edgeSceneStrength: 0.5,
  sceneEdgesPigeonsOnly: false,
  sceneEdgeDarken: false, // false: outlines are brighter than the picture
  sceneEdgeColor: '#000000',
  sceneEdgeThickness: 1.16, // pixels
  sceneEdgeNormalStrength: 0.5,

  bloomEnabled: true,
  bloomStrength: 0.07,
  bloomRadius: 0,
  bloomThreshold: 0.35,

  windowBloomEnabled: true,
  windowBloomStrength: 1.97,
  windowBloomRadius: 1,

  vignetteEnabled: false,
  vignetteOffset: 0.66,
  vignetteDarkness: 0.67,

  colorCorrectionEnabled: true,
  brightness: 0,
  contrast: 0.12,
  saturation: -0.05,

  chromaticAberrationEnabled: false,
  chromaticAberrationStrength: 0.003,

  filmGrainEnabled: false,
  filmGrainIntensity: 0.14,

  ssrEnabled: false,
  ssrStrength: 0.4,
  ssrThickness: 0.5,

  dofEnabled: false,
  dofFocusDistance: 5.6,
  dofAperture: 0.0017, // pixels of blur for each unit away from the focus
  dofMaxBlur: 17.5, // pixels

  frameEnabled: false,
  frameBorderWidth: 0.06, // share of the picture's height
  frameCornerRadius: 0.025, // share of the picture's height
  frameColor: '#ffffff',
}
