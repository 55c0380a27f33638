/*
 * Supplies the functions behind the console's buttons. Some write into the shared live `settings`,
 * such as the camera presets and the displacement, while others act directly on the scene, the
 * city or the bird. The folders refer to the returned functions by name. The state of the
 * wireframe lives in the closure, so it lasts as long as the console that created it.
 */
import { LinearToneMapping, type Material } from 'three'
import { isMesh } from '@/core/threeKinds'
import type { GameWorld } from '@/game/GameWorld'
import { codeSnippet } from './codeSnippet'
import { writeInto } from './records'
import type { Settings } from './settings'

/**
 * Each preset lists only speeds, offsets and field of view, so groups such as `damping` or
 * `prediction` are not part of it.
 */
const cameraPresets = {
  cinematic: {
    followSpeed: 1.5,
    lookSpeed: 2,
    baseOffset: { x: 20, y: 30, z: -80 },
    lookOffset: { x: 0, y: 5, z: 20 },
    fov: 35,
  },
  closeUp: {
    followSpeed: 4,
    lookSpeed: 5,
    baseOffset: { x: 5, y: 15, z: -25 },
    lookOffset: { x: 0, y: 3, z: 5 },
    fov: 50,
  },
  birdEye: {
    followSpeed: 2.5,
    lookSpeed: 3,
    baseOffset: { x: 0, y: 120, z: -80 },
    lookOffset: { x: 0, y: 0, z: 0 },
    fov: 45,
  },
  default: {
    followSpeed: 2.1,
    lookSpeed: 3.7,
    baseOffset: { x: 0, y: 37, z: -58 },
    lookOffset: { x: 0, y: 8, z: 0 },
    fov: 40,
  },
}

/** Functions for the console's buttons that change the flight and its city. */
export function createActions({ scene, cityGrid, playerManager }: GameWorld, settings: Settings) {
  let wireframeMode = false
  // Returns the function for a button, so nothing is written until it is pressed.
  const view = (preset: keyof typeof cameraPresets) => () => writeInto(settings.camera, cameraPresets[preset])
  const displace = (intensity: number) => () => {
    settings.shaders.displacement.intensity = intensity
  }
  return {
    applyCinematicPreset: view('cinematic'),
    applyCloseUpPreset: view('closeUp'),
    applyBirdEyePreset: view('birdEye'),
    applyDefaultPreset: view('default'),

    flat: displace(0),
    normal: displace(1),
    exaggerated: displace(2),
    extreme: displace(3),

    /** Sends the key B, for code that compares textures on this key. */
    toggleTextures: () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'b' })),

    randomizeBuildings() {
      cityGrid.shaderManager?.applyRandomizedBuildingSettings(cityGrid.gridSections)
    },

    tryLinearWithDithering: () =>
      writeInto(settings.renderer, { toneMapping: LinearToneMapping, exposure: 1.15, dithering: true }),

    showDistance() {
      const { offset, pigeonHeight } = settings.ground
      // The offset counts by its size, whatever its sign: an offset of -20 and a height of 30 show
      // 50.
      alert(`Current ground-to-pigeon distance: ${Math.abs(offset) + pigeonHeight} units`)
    },

    toggleWireframe() {
      // One flag is flipped and then given to every material. Inverting each material instead
      // would switch one shared by two meshes twice, leaving it as it was.
      wireframeMode = !wireframeMode
      scene.traverse((mesh) => {
        if (!isMesh(mesh)) return
        // A mesh has either one material or an array of them, and `flat` turns both into a plain
        // list.
        for (const material of [mesh.material].flat() as (Material & { wireframe?: boolean })[]) {
          material.wireframe = wireframeMode
        }
      })
    },

    teleportToCenter() {
      playerManager.playerObject?.position.set(4566, settings.pigeon.height, 4566)
    },

    logCurrentSettings: () => console.info('[DebugConsole] current settings:', JSON.stringify(settings, null, 2)),

    async generateCodeSnippet() {
      const snippet = codeSnippet(settings)
      try {
        await navigator.clipboard.writeText(snippet)
        alert(SNIPPET_COPIED)
      } catch {
        console.info(snippet)
        alert('See browser console for the code snippet.')
      }
      // The snippet is returned whether or not the clipboard accepted it.
      return snippet
    },
  }
}

const SNIPPET_COPIED = `Code snippet copied to clipboard!

Paste into your source code to make these settings permanent.

Key locations:
- Game applyCameraPreset()
- GameConstants SCENE.GROUND_LEVEL_OFFSET`
