// Layers of the game's scene. A camera draws only the layers that are enabled for it. All other objects are on layer 0.

/** The player's bird, while the briefing shows it without the city. */
export const PLAYER_LAYER = 1
/** Lit windows, which are drawn a second time for their glow. */
export const WINDOW_BLOOM_LAYER = 2
/** Objects that cast shadows onto the city. */
export const SHADOW_LAYER = 5
/** Names of districts and parks, when buildings are to hide them. They are then drawn after the rest of the picture. */
export const AREA_LABEL_LAYER = 15
