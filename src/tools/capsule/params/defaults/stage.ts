/** Defaults of the camera, of what is in the picture, and of the light. */
export const stageDefaults = {
  pauseAnimations: true, // stops clouds, flocks and trees
  transparentExport: false, // leaves out the sky, for a logo

  cameraX: 0.8, // the camera looks at the origin
  cameraY: 0.04,
  cameraZ: 4.5,
  cameraFov: 75, // vertical angle, degrees

  // Elements in the picture
  showSigns: true,
  showClouds: true,
  showPigeons: true,
  showForegroundPigeons: true,
  showClosePigeons: true,
  showWires: false,
  showPerchWire: false,
  showStreetlights: true,
  showCityscape: true,
  showTree: false,
  showPigeonSilhouette: true,
  showFlyingPigeon: true,

  ambientIntensity: 0.6,
  directionalIntensity: 1.2,
  directionalX: 5,
  directionalY: 10,
  directionalZ: 3,

  // Light on the edges of birds and signs
  rimLightEnabled: true,
  rimLightColor: '#a8c8e0',
  rimLightIntensity: 0,
  rimLightSignIntensity: 0.81,
  rimLightPower: 8,
  rimLightAngle: -122, // degrees
  rimLightElevation: 90, // degrees
  rimLightDirectional: 0, // 0: light from all sides
}
