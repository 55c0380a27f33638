// Layers of the game's scene: a camera draws only those that it is told to see. All else stands on layer 0.

/** The player's bird while the briefing shows it alone. */
export const PLAYER_LAYER = 1
/** Lit windows, drawn once more for their glow. */
export const WINDOW_BLOOM_LAYER = 2
/** What throws shadows onto the city. */
export const SHADOW_LAYER = 5
/** Names of quarters and parks while buildings hide them. */
export const AREA_LABEL_LAYER = 15
