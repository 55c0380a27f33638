/*
 * Describes folders of the debug console as plain data. `at` names an entry in the record that the
 * console builds, and the second item of a row names a member of that entry, so both must match
 * the code they point to.
 */
import type { Folder } from '../../panel'

export const textureCompare: Folder = {
  title: '🎨 Texture Compare',
  at: 'actions',
  rows: [['Toggle BEFORE/AFTER (key B)', 'toggleTextures']],
}

/**
 * These rows call methods of `DebugConsole`, whose record holds the console itself under this key.
 */
export const exportImport: Folder = {
  title: 'Export / Import Settings',
  at: 'console',
  isOpen: true,
  rows: [
    ['Copy Settings to Clipboard', 'exportSettings'],
    ['Download Settings as JSON', 'exportSettingsToFile'],
    ['Paste Settings from Clipboard', 'importSettings'],
    ['Load Settings from File', 'importSettingsFromFile'],
    ['Reset to Session Start', 'resetToOriginal'],
    ['Reset to Game Defaults', 'resetToDefaults'],
  ],
}

export const quickActions: Folder = {
  title: 'Quick Actions',
  at: 'actions',
  rows: [
    ['Cinematic View', 'applyCinematicPreset'],
    ['Close-Up View', 'applyCloseUpPreset'],
    ["Bird's Eye View", 'applyBirdEyePreset'],
    ['Default View', 'applyDefaultPreset'],
    ['Toggle Wireframe', 'toggleWireframe'],
    ['Teleport to Center', 'teleportToCenter'],
    ['Generate Code Snippet', 'generateCodeSnippet'],
    ['Log Settings to Console', 'logCurrentSettings'],
  ],
}

/**
 * Marked as live because the first row is a flag that also changes outside the panel: the hook
 * clears it once a hit has been passed to the soulmate.
 */
export const debugCheats: Folder = {
  title: 'Debug Cheats',
  at: 'hooks',
  isOpen: true,
  isLive: true,
  rows: [
    ['Next Hit = Soulmate', 'debugNextHitIsSoulmate'],
    ['Spawn Soulmate Nearby', 'debugSpawnSoulmateNearby'],
    ['Instant Soulmate Hit', 'debugTriggerSoulmateHit'],
    ['Show Postcard', 'debugShowPostcard'],
    ['Complete All Dates', 'debugCompleteDates'],
  ],
}

/**
 * These values come from the running world and not from the user, so they have to be read again
 * while the panel is open.
 */
export const liveInfo: Folder = {
  title: 'Live Info',
  at: 'infoDisplay',
  isLive: true,
  rows: [
    ['Player Position', 'playerPos'],
    ['Player Rotation', 'playerRot'],
    ['Camera Position', 'cameraPos'],
    ['FPS', 'fps'],
  ],
}
