export type AchievementId =
  // For finding the soulmate
  | 'COMPLETE_LONDON'
  | 'COMPLETE_AMSTERDAM'
  | 'COMPLETE_PARIS'
  | 'COMPLETE_NYC'
  | 'COMPLETE_TOKYO'
  | 'COMPLETE_MYSTERY_MAP' // a generated city
  | 'FIND_SOULMATE'
  | 'BLIND_LOVE' // found without clues
  | 'HALF_MEASURE' // found with fewer clues
  | 'SPEEDRUNNER' // found within a quarter of an hour
  | 'AUTOPILOT'
  | 'GLOBE_TROTTER' // found in every main city
  | 'KEEP_FLYING' // flown on after finding it
  // For hitting pigeons
  | 'THOUSAND_PIGEONS'
  | 'TEN_THOUSAND_PIGEONS'
  | 'HUNDRED_K_PIGEONS'
  | 'COMBO_25'
  | 'COMBO_50'
  | 'COMBO_100'
  | 'CLEAN_SWEEP' // every pigeon of a tile
  // For flying and discovering
  | 'BARREL_ROLL'
  | 'TOURIST' // one landmark
  | 'SIGHTSEER' // 25 landmarks
  | 'THE_PIGEON' // the golden statue
  | 'ALL_TILES'
  | 'LONG_HAUL' // 1,000 km
  // For perching on ten roofs of a city
  | 'ROOFTOPS_LONDON'
  | 'ROOFTOPS_AMSTERDAM'
  | 'ROOFTOPS_PARIS'
  | 'ROOFTOPS_NYC'
  | 'ROOFTOPS_TOKYO'
