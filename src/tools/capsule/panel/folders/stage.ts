/*
 * Describes the controls of the camera, the lights and the switches for parts of the scene. As in
 * the other folders, the second item of a row has to be the exact name of a parameter, while the
 * label is free.
 */
import type { Folder } from '../../../panel'

/**
 * These rows give no step, so it is left to the code that builds the sliders.
 */
export const camera: Folder = {
  title: 'Camera',
  rows: [
    ['cameraX', 'cameraX', -5, 5],
    ['cameraY', 'cameraY', -5, 5],
    ['cameraZ', 'cameraZ', 1, 15],
    ['cameraFov', 'cameraFov', 15, 80],
  ],
}

export const lighting: Folder = {
  title: 'Lighting',
  rows: [
    ['Ambient Int', 'ambientIntensity', 0, 3, 0.01],
    ['Directional Int', 'directionalIntensity', 0, 4, 0.01],
    ['Dir X', 'directionalX', -20, 20, 0.1],
    ['Dir Y', 'directionalY', -20, 20, 0.1],
    ['Dir Z', 'directionalZ', -20, 20, 0.1],
  ],
}

/**
 * Holds only switches; the rows that shape a part, such as the position of the clouds, are in
 * other folders.
 */
export const sceneElements: Folder = {
  title: 'Scene Elements',
  rows: [
    ['Signs', 'showSigns'],
    ['Clouds', 'showClouds'],
    ['Pigeons (BG)', 'showPigeons'],
    ['Pigeons (FG)', 'showForegroundPigeons'],
    ['Pigeons (Close)', 'showClosePigeons'],
    ['Wires', 'showWires'],
    ['Perch Wire', 'showPerchWire'],
    ['Streetlights', 'showStreetlights'],
    ['Cityscape', 'showCityscape'],
    ['Tree', 'showTree'],
    ['Pigeon Silhouette', 'showPigeonSilhouette'],
    ['Flying Pigeon', 'showFlyingPigeon'],
  ],
}

/**
 * Pigeons and signs have an intensity each but share the other values. The angle spans a full
 * turn, so both its ends mean the same direction.
 */
export const rimLight: Folder = {
  title: 'Rim Light',
  rows: [
    ['Enable', 'rimLightEnabled'],
    ['Color', 'rimLightColor'],
    ['Pigeon Intensity', 'rimLightIntensity', 0, 2, 0.01],
    ['Sign Intensity', 'rimLightSignIntensity', 0, 1, 0.01],
    ['Power (Falloff)', 'rimLightPower', 0.5, 8, 0.1],
    ['Angle', 'rimLightAngle', -180, 180, 1],
    ['Elevation', 'rimLightElevation', -90, 90, 1],
    ['Directional Mix', 'rimLightDirectional', 0, 1, 0.01],
  ],
}
