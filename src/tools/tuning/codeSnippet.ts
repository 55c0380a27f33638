/*
 * Turns the current settings into TypeScript text to be pasted by hand, and changes nothing
 * itself. The camera's preset appears twice in it, as a constant and inside a complete function.
 */
import type { Settings } from './settings'

/** Writes the tuned settings of camera, heights, clouds and wings as code, each with the place where it belongs. */
export function codeSnippet({ camera, ground, visual, clouds, wing }: Settings): string {
  // The preset is picked field by field, so a new camera setting has to be added both here and in
  // `preset`. The field of view is printed on its own, since it is set on the camera and not on
  // its controller.
  const { followSpeed, lookSpeed, baseOffset, lookOffset, turnResponse, prediction } = camera
  const { heightResponse, damping, slowDownEffect, lookAround, flightLook } = camera
  const preset = {
    ...{ followSpeed, lookSpeed, baseOffset, lookOffset, turnResponse, prediction },
    ...{ heightResponse, damping, slowDownEffect, lookAround, flightLook },
  }
  // A copy is raised, so the preset keeps its own value: a `lookOffset.y` of 8 becomes 13 in
  // portrait. In the generated function it is spread last, which lets it override the preset's
  // `lookOffset`.
  const above = { ...lookOffset, y: lookOffset.y + 5 } // a phone held upright shows more sky
  return `// Generated Debug Console Settings
// ${new Date().toISOString()}
// The camera's are those of \`applyCameraPreset\` in src/game/cameraPreset.ts.

const cameraPreset = ${JSON.stringify(preset, null, 2)}

// Ground and map
const GROUND_OFFSET = ${ground.offset}
const PIGEON_HEIGHT = ${ground.pigeonHeight}

// Picture
const FOG_DENSITY = ${visual.fogDensity}
const FOV = ${camera.fov}

// Fields of \`VolumetricClouds\`
const CLOUD_HEIGHT = ${clouds.height}
const CLOUD_SCALE = ${clouds.scale}
const CLOUD_HEIGHT_VARIATION = ${clouds.heightVariation}
const CLOUD_BASE_OPACITY = ${clouds.baseOpacity}

// \`WING_FLAP\` in the MATERIALS section of \`GameConstants\`
const WING_SETTINGS = ${JSON.stringify(wing, null, 2)}

// ----------------------------------------------
// All of \`applyCameraPreset\`, ready to be pasted
// ----------------------------------------------

export function applyCameraPreset(controller: CameraController, isPortrait: boolean): void {
  controller.applyConfig({
    ...controller.getConfig(),
    ...${JSON.stringify(preset, null, 2).replaceAll('\n', '\n    ')},
    ...(isPortrait && { lookOffset: ${JSON.stringify(above)} }),
  })
}

// The field of view
// camera.fov = ${camera.fov}
// camera.updateProjectionMatrix()

// In the SCENE section of \`GameConstants\`
// GROUND_LEVEL_OFFSET: ${ground.offset},
`
}
