/**
 * Values that tune the gameplay. Read a value where you use it and keep no copy: the settings change
 * `PIGEON.CLUE_PROBABILITY`, and the tuning console many others, while a game runs.
 *
 * Lengths are in world units (metres), speeds in units per second, angles in radians, and durations in seconds, unless
 * the key ends in `_MS` or a comment says otherwise.
 *
 * No code reads the values marked "unread". Remove the mark when you use one.
 */
export const GameConstants = {
  /** The grid of sections, in which pigeons and seeds are counted. Its cells aren't the map tiles. */
  GRID: {
    POINT_WIDTH: 100, // along x
    POINT_HEIGHT: 100, // along z
    INITIAL_LOAD_RADIUS: 2, // unread; sections
    UNLOAD_THRESHOLD: 2, // unread; sections
  },

  PLAYER: {
    MAX_TILT_ANGLE: Math.PI / 18,
    TILT_SPEED: 2, // rate of easing, per second
    ROTATION_SPEED: 2, // unread
    ACCELERATION: 95, // units/s²
    DECELERATION: 45, // units/s²
    BASE_FORWARD_TILT: Math.PI / 24, // nose down in level flight
    MAX_SPEED: 58,
    MIN_SPEED: 28,
    DEFAULT_SPEED: 38,
    INITIAL_POSITION: { x: 0, y: 100, z: 0 },
    TARGET_SIZE: 20, // the model's largest dimension after scaling
    SLOW_DOWN_PITCH_ANGLE: -Math.PI / 12,
    MODEL_Y_OFFSET: 1.5,
    IDLE_WOBBLE: { enabled: true, amplitude: 0.09, enterSpeed: 2.5, exitSpeed: 5 },
  },

  /** The player's call. Its radius is a factor for its strength, not a length. */
  COO: {
    BASE_RADIUS: 1,
    MAX_RADIUS: 3,
    DECAY_RATE: 0.0375, // radius lost per second, down to `BASE_RADIUS`
    BOOST_AMOUNT: 0.125, // radius gained by a group of seeds
    EFFECT_DURATION: 1, // unread
    EFFECT_FORWARD_DISTANCE: 35,
    PLANE_COUNT: 1, // unread
  },

  ANIMATION: {
    FLAP_DURATION: { min: 2, max: 3.5 }, // unread
    GLIDE_DURATION: { min: 3, max: 5 }, // unread
    CROSSFADE_DURATION: 0.5,
  },

  PIGEON: {
    RENDER_ORDER: 250, // also for the player's model
    COUNT_RANGE: { min: 10, max: 30 }, // per section, for estimates; `sectionPigeonCount` returns the real number
    HEIGHT_RANGE: { min: 75, max: 125 },
    SPEED_RANGE: { min: 10, max: 30 },
    SOULMATE_SPEED_RANGE: { min: 15, max: 35 },
    FLOCKER_PERCENTAGE: 0.67,
    LEADER_PERCENTAGE: 0.3,
    MODEL_SCALE: { x: 10, y: 8.5, z: 10 }, // x is the scale of the whole bird
    SOULMATE_MODEL_SCALE: { x: 10, y: 10, z: 10 }, // unread; the soulmate is as large as other pigeons
    HEIGHT_VARIATION_CHANCE: 0.01, // per frame
    REJECTION_TEXT_PROBABILITY: 0.75, // for a reply to show any text at all
    NON_CLUE_TEXT_PROBABILITY: 0.85,
    REPLY_PROBABILITY: 0.5,
    CLUE_PROBABILITY: 0.02, // changed by the clue-drop setting
    GENERIC_CLUE_PITY_FACTOR: 0.05, // share of past rolls that a generic clue keeps, for each such clue in a row
    GENERIC_CLUE_PITY_MAX: 0.5,
    CLUE_COOLDOWN_MS: 3000,
    LOCATION_MESSAGE_PROBABILITY: 0.15,
    HEIGHT_VARIATION_AMOUNT: 20, // up to half of it up or down
    ROTATION_CHANGE_CHANCE: 0.01, // per frame
    ROTATION_CHANGE_AMOUNT: 0.1, // up to half of it left or right
  },

  /** Groups of seeds in the air. */
  PICKUP: {
    COUNT_RANGE: { min: 0, max: 2 }, // groups per section
    FADE_END_DISTANCE: 30, // fully visible up to this distance
    FADE_START_DISTANCE: 350, // invisible from this distance on
    HEIGHT_RANGE: { min: 90, max: 110 }, // above the terrain
    COLLECTION_DISTANCE: 15,
    ROTATION_SPEED_RANGE: { min: 1, max: 3 }, // unread
    BOB_SPEED_RANGE: { min: 1, max: 3 },
    BOB_HEIGHT_RANGE: { min: 0.5, max: 1.5 },
    TORUS_GEOMETRY: { radius: 3, tube: 1.5, radialSegments: 16, tubularSegments: 32 }, // unread
    LANDMARK_SUCK_RADIUS: 150, // when a landmark is discovered, seeds within this distance fly to the player
    LANDMARK_SUCK_SPEED: 3, // progress of the pull (0 to 1) per second
    LANDMARK_SUCK_COLLECT_DISTANCE: 8,
    /** Large groups of seeds, which are rare. */
    CLUSTER: {
      SPAWN_CHANCE: 0.035, // per section
      SEED_COUNT: { min: 12, max: 20 },
      SPREAD: 6.5, // side of the square over which the seeds lie
      COO_BOOST: 0.6, // in place of COO.BOOST_AMOUNT
      HITBOX_RADIUS: 5,
      EFFECT_SCALE: 2.2,
    },
  },

  FLOCKING: {
    UPDATE_FREQUENCY: 30, // unread
    TURN_SPEED: 20, // unread
    INFLUENCE_DISTANCE_SQUARED: 40000, // unread
    MAX_DISTANCE_SQUARED: 22500, // unread
    SEARCH_LIMIT: 12, // unread
    SPEED_LERP_RATE: 2.2, // unread
    BOIDS: {
      SEPARATION_WEIGHT: 1.5,
      ALIGNMENT_WEIGHT: 1,
      COHESION_WEIGHT: 0.8,
      SEPARATION_RADIUS: 25,
      PERCEPTION_RADIUS: 80,
      MAX_NEIGHBORS: 8,
      MAX_FORCE: 0.5, // unread
    },
    FORMATION: {
      V_ANGLE: Math.PI / 6, // angle between each arm and the flight direction
      V_SPACING: 30,
      V_MAX_SIZE: 7, // birds, the leader included
      CIRCLE_RADIUS: 60,
      CIRCLE_SPEED: 0.5, // radians a second
      CIRCLE_MAX_SIZE: 12, // birds, the leader included
      MIN_DURATION: 5,
      MAX_DURATION: 15,
      TRIGGER_PROBABILITY: 0.002, // per update of a leader
      FORMATION_WEIGHT: 2, // unread
    },
  },

  CAMERA: {
    FOV: 40, // vertical, degrees
    NEAR: 1,
    FAR: 2500,
    INITIAL_POSITION: { x: 0, y: 120, z: -40 },
    FOLLOW_OFFSET: { x: 0, y: 32, z: -48 }, // unread
    LOOK_OFFSET: { x: 0, y: 11, z: 0 }, // unread
    FOLLOW_SPEED: 5, // unread
  },

  /**
   * The density swings between `INITIAL_DENSITY` and `TARGET_DENSITY`. Steps and factors are per sixtieth of a second.
   */
  FOG: {
    INITIAL_DENSITY: 0.001,
    TARGET_DENSITY: 0.002,
    DENSITY_STEP: 5e-6,
    INITIAL_COLOR: { r: 0.5, g: 0.5, b: 0.5 },
    COLOR_LERP_FACTOR: 0.001,
    COLOR_VARIATION: 0.4,
    COLOR_MIN: 0.1,
    COLOR_MAX: 0.9,
  },

  TRAIL: {
    MAX_LENGTH: 50, // points
    TUBE_RADIUS: 0.25,
    TUBE_SEGMENTS: 2, // unread
    RADIUS_SCALE: 0.3,
    RADIAL_SEGMENTS: 3,
    WING_RADIUS_RATIO: 1,
    MIN_POINT_SPACING: 0.66,
    Y_OFFSET: -3, // below the bird
    BACKWARD_OFFSET: 8, // behind the bird
    OPACITY: 0.5,
    SPUTTER_MIN_INTERVAL: 2.5,
    SPUTTER_MAX_INTERVAL: 5,
    SPUTTER_MIN_DURATION: 0.1,
    SPUTTER_MAX_DURATION: 0.25,
  },

  /** Replies and clues that float over pigeons. All durations here are milliseconds, font sizes pixels. */
  HTML_TEXT: {
    DURATION: 2000,
    BOB_SPEED: 2, // radians a second
    BOB_HEIGHT: 5,
    Y_OFFSET: 8, // above the pigeon
    FADE_START: 0.75, // share of the lifetime
    FADE_TRANSITION_MS: 300,
    FONT_SIZE: 18,
    SCREEN_BUFFER: 100, // pixels beyond the edge within which a text is still placed
    CLUE_DURATION: 7000,
    CLUE_BORDER_WIDTH: 3, // unread
    CLUE_BORDER_COLOR: '#B8860B',
    CLUE_FONT_SIZE: 42,
    CLUE_SUBLABEL_SCALE: 0.55, // size of the second line relative to the first
    CLUE_WOBBLE_SCALE: 5,
    CLUE_SLOWDOWN_DURATION: 5000, // how long a pigeon flies slowly after giving a clue
    CLUE_SPEED_MULTIPLIER: 0.5,
    TEXT_MAX_SPEED: 2, // units per second at which a text follows its pigeon
    MAX_ACTIVE_TEXTS: 15,
    REPLY_STAGGER_MS: 150,
    MAX_PENDING_REPLIES: 12, // beyond it, the oldest are dropped
  },

  WIND: {
    ENABLED: true,
    MAX_EFFECT: 30,
    MAX_HEADWIND_EFFECT: 18, // unread
    CHANGE_INTERVAL_MIN: 18, // unread
    CHANGE_INTERVAL_MAX: 58, // unread
    GUST_PROBABILITY: 0.003, // unread
    GUST_DURATION_MIN: 1.5, // unread
    GUST_DURATION_MAX: 4.5, // unread
    HEADWIND_LINE_COUNT: 20,
    HEADWIND_LINE_LENGTH_MIN: 15,
    HEADWIND_LINE_LENGTH_MAX: 35,
    HEADWIND_SPAWN_DISTANCE: 20, // ahead of the bird
    HEADWIND_SPAWN_RANGE: 60, // depth of the zone in which lines appear
    HEADWIND_SPREAD: 30, // sideways
    HEADWIND_LINE_SPEED: 90,
    HEADWIND_LINE_LIFE: 1.4,
  },

  MATERIALS: {
    WING_FLAP: {
      FLAP_SPEED: 15, // unread
      FLAP_AMOUNT: 1, // unread
      WING_THRESHOLD: 0.029, // unread
      PIVOT_OFFSET: 0.025, // unread
      FLAP_DIRECTION: 1, // unread
      WING_ASYMMETRY: 1, // unread
    },
    NPC_VARIATION: {
      FLAP_SPEED_RANGE: { min: 12.5, max: 12.5 }, // unread
      FLAP_AMOUNT_RANGE: { min: 0.65, max: 0.65 }, // unread
    },
  },

  PERFORMANCE: {
    MAX_PIXEL_RATIO: 2, // unread
    DEFAULT_DELTA_TIME: 0.016, // when no frame time has been measured
    MAX_DELTA_TIME: 0.05,
  },

  SCENE: {
    BACKGROUND_COLOR: 0xffffff,
    GROUND_LEVEL_OFFSET: -150, // height of the container that holds the city's tiles
    AMBIENT_LIGHT: { color: 0xffffff, intensity: 1.1 },
    HEMISPHERE_LIGHT: { skyColor: 0xffffff, groundColor: 0x72b575, intensity: 1.2 },
    SUN_LIGHT: { color: 0xfff1dc, intensity: 0.9 }, // glints on feathers; the city has its own light
  },
}
