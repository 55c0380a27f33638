/** Where the camera stands, what is in the picture, and the light on it. */
export const stageDefaults = {
  pauseAnimations: true, // clouds, flocks and trees stand still
  transparentExport: false, // no sky: the picture of a logo

  cameraX: 0.8, // it looks at the origin
  cameraY: 0.04,
  cameraZ: 4.5,
  cameraFov: 75, // degrees, from top to bottom

  // What is there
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

  // On the edges of birds and signs
  rimLightEnabled: true,
  rimLightColor: '#a8c8e0',
  rimLightIntensity: 0,
  rimLightSignIntensity: 0.81,
  rimLightPower: 8,
  rimLightAngle: -122, // degrees
  rimLightElevation: 90, // degrees
  rimLightDirectional: 0, // 0: from all sides
}
