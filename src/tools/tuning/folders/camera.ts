/*
 * Describes the camera's folders as nested data. Each `at` goes one level deeper into the
 * settings, so the row 'Pullback' ends at `camera.flightLook.upwardAssist.pullback`. A folder
 * without `at`, such as 'Basic Behavior', only groups rows and stays on the record of its parent.
 * The numbers in a row are the least value, the greatest value and the step, and rows without
 * numbers are switches.
 */
import type { Folder } from '../../panel'

/**
 * Both groups use keys such as `maxHorizontal` and `enabled`, and only their paths tell them
 * apart. Their ranges differ widely: looking around goes up to π sideways, while the look during
 * flight ends at 0.2. The vertical limits of looking around end at 1.55, just below π/2, which is
 * about 1.571.
 */
export const flightCameraQuick: Folder = {
  title: '🕊️ Flight Camera Quick',
  at: 'camera',
  isOpen: true,
  rows: [
    {
      title: 'Look Around',
      at: 'lookAround',
      rows: [
        ['Enabled', 'enabled'],
        ['Max Horizontal', 'maxHorizontal', 0.5, Math.PI, 0.01],
        ['Max Vertical Up', 'maxVerticalUp', 0.2, 1.55, 0.01],
        ['Max Vertical Down', 'maxVerticalDown', 0.2, 1.55, 0.01],
        ['Ease Back Speed', 'easeBackSpeed', 0.2, 8, 0.1],
      ],
    },
    {
      title: 'Flight Look',
      at: 'flightLook',
      rows: [
        ['Enabled', 'enabled'],
        ['Flight Horizontal', 'maxHorizontal', 0, 0.2, 0.005],
        ['Flight Vertical Up', 'maxVerticalUp', 0, 0.2, 0.005],
        ['Flight Vertical Down', 'maxVerticalDown', 0, 0.2, 0.005],
        ['Flight Smoothing', 'smoothing', 0.2, 8, 0.1],
        {
          title: 'Upward Assist',
          at: 'upwardAssist',
          rows: [
            ['Enabled', 'enabled'],
            ['Input Deadzone', 'inputDeadzone', 0, 0.6, 0.01],
            ['Max Input', 'maxInput', 0.2, 1, 0.01],
            ['Pullback', 'pullback', 0, 40, 0.5],
            ['Height Boost', 'heightBoost', 0, 20, 0.5],
            ['Engage Speed', 'engageSpeed', 0.2, 10, 0.1],
            ['Release Speed', 'releaseSpeed', 0.2, 10, 0.1],
            ['Recenter Boost', 'recenterBoost', 1, 4, 0.05],
          ],
        },
      ],
    },
  ],
}

/**
 * The ranges have to hold the values of the camera presets in `actions.ts`, or a slider could not
 * show them: the bird's eye view needs a height of 120, within the 150 allowed here, and its -80
 * lies within -150 to 0. Keys are also used outside this table. `camera.prediction.smoothing` is
 * listed by its path in `DebugConsole`, and `codeSnippet` picks several of these groups by name,
 * so renaming a key means changing those places too.
 */
export const cameraControls: Folder = {
  title: 'Camera Controls',
  at: 'camera',
  isOpen: true,
  rows: [
    {
      title: 'Basic Behavior',
      isOpen: true,
      rows: [
        ['Follow Speed', 'followSpeed', 0.5, 10, 0.1],
        ['Look Speed', 'lookSpeed', 0.5, 10, 0.1],
        ['Distance', 'distance', 20, 200, 1],
        ['Field of View', 'fov', 20, 90, 1],
      ],
    },
    {
      title: 'Position Offset',
      at: 'baseOffset',
      isOpen: true,
      rows: [
        ['Offset X (Side)', 'x', -100, 100, 1],
        ['Offset Y (Height)', 'y', 0, 150, 1],
        ['Offset Z (Behind)', 'z', -150, 0, 1],
      ],
    },
    {
      title: 'Look Target Offset',
      at: 'lookOffset',
      isOpen: true,
      rows: [
        ['Look X', 'x', -50, 50, 1],
        ['Look Y', 'y', -20, 50, 1],
        ['Look Z', 'z', -50, 50, 1],
      ],
    },
    {
      title: 'Turn Response',
      at: 'turnResponse',
      rows: [
        ['Enabled', 'enabled'],
        ['Max Side Offset', 'maxSideOffset', 0, 50, 1],
        ['Offset Speed', 'offsetSpeed', 0, 5, 0.1],
        ['Return Speed', 'returnSpeed', 0, 5, 0.1],
        ['Velocity Influence', 'velocityInfluence', 0, 30, 1],
      ],
    },
    {
      title: 'Prediction',
      at: 'prediction',
      rows: [
        ['Enabled', 'enabled'],
        ['Position Lookahead', 'positionLookahead', 0, 3, 0.1],
        ['Rotation Lookahead', 'rotationLookahead', 0, 2, 0.1],
        ['Smoothing', 'smoothing', 0, 1, 0.05],
      ],
    },
    {
      title: 'Height Response',
      at: 'heightResponse',
      rows: [
        ['Enabled', 'enabled'],
        ['Max Height Boost', 'maxHeightBoost', 0, 30, 1],
        ['Speed Threshold', 'speedThreshold', 0, 50, 1],
        ['Height Speed', 'heightSpeed', 0, 5, 0.1],
      ],
    },
    {
      title: 'Damping',
      at: 'damping',
      rows: [
        ['Position Damping', 'positionDamping', 0, 1, 0.05],
        ['Rotation Damping', 'rotationDamping', 0, 1, 0.05],
        ['Velocity Damping', 'velocityDamping', 0, 1, 0.05],
      ],
    },
    {
      title: 'Slow Down Effect',
      at: 'slowDownEffect',
      rows: [
        ['Enabled', 'enabled'],
        ['Height Boost', 'heightBoost', 0, 50, 1],
        ['FOV Reduction', 'fovReduction', 0, 20, 1],
        ['Transition Speed', 'transitionSpeed', 0.1, 5, 0.1],
      ],
    },
    {
      title: 'Bank Effect (Camera Roll)',
      at: 'bankEffect',
      isOpen: true,
      rows: [
        ['Roll Amount', 'dutchAngleScale', 0, 0.5, 0.01],
        ['Height Dip', 'heightDipScale', 0, 5, 0.1],
        ['FOV Breathing (°)', 'fovBreathing', 0, 10, 0.5],
        ['Fade at High Speed', 'speedFade'],
      ],
    },
  ],
}
