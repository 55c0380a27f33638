export type AchievementId =
  // The soulmate, found by the player
  | 'COMPLETE_LONDON'
  | 'COMPLETE_AMSTERDAM'
  | 'COMPLETE_PARIS'
  | 'COMPLETE_NYC'
  | 'COMPLETE_TOKYO'
  | 'COMPLETE_MYSTERY_MAP' // a generated city
  | 'FIND_SOULMATE'
  | 'BLIND_LOVE' // without clues
  | 'HALF_MEASURE' // with fewer clues
  | 'SPEEDRUNNER' // within a quarter of an hour
  | 'AUTOPILOT'
  | 'GLOBE_TROTTER' // in every main city
  | 'KEEP_FLYING' // and then flown on
  // Pigeons
  | 'THOUSAND_PIGEONS'
  | 'TEN_THOUSAND_PIGEONS'
  | 'HUNDRED_K_PIGEONS'
  | 'COMBO_25'
  | 'COMBO_50'
  | 'COMBO_100'
  | 'CLEAN_SWEEP' // every pigeon of a tile
  // Flying and looking around
  | 'BARREL_ROLL'
  | 'TOURIST' // one landmark
  | 'SIGHTSEER' // 25 landmarks
  | 'THE_PIGEON' // the golden statue
  | 'ALL_TILES'
  | 'LONG_HAUL' // 1,000 km
  // Ten roofs perched on
  | 'ROOFTOPS_LONDON'
  | 'ROOFTOPS_AMSTERDAM'
  | 'ROOFTOPS_PARIS'
  | 'ROOFTOPS_NYC'
  | 'ROOFTOPS_TOKYO'
