/*
 * Gathers the shapes for London into one record, which the index above spreads into `famous`.
 * `buildLandmark` looks there first and falls back to the landmark's `form`, so a key with a
 * typing error raises no complaint here: the landmark gets its ordinary shape, or an error if its
 * form builds nothing. Most entries are shapes as they stand. `pools` and `suspensionBridge` are
 * instead called while this module loads and return a shape, so their basins and spans are fixed
 * from then on.
 */
import { basins } from '../basins'
import { footbridge } from '../bridge'
import { pools } from '../garden'
import { ironTower } from '../ironTower'
import type { Shape } from '../Sculptor'
import { steelTower, suspensionBridge } from '../suspensionBridge'
import { warship } from '../warship'
import { battersea } from './battersea'
import { btTower } from './btTower'
import { buckinghamPalace } from './buckinghamPalace'
import { bishopsgate, cheesegrater, gherkin, oneCanadaSquare, scalpel, shard, walkieTalkie } from './cityTowers'
import { londonEye } from './londonEye'
import { londonStadium } from './londonStadium'
import { bailey, britishMuseum, globeTheatre, lloyds, nationalGallery, senateHouse } from './museums'
import { naturalHistoryMuseum } from './naturalHistoryMuseum'
import { orbit } from './orbit'
import { bigBen, parliament, victoriaTower } from './parliament'
import { royalAlbertHall } from './royalAlbertHall'
import { stPancras } from './stPancras'
import { stPauls } from './stPauls'
import { tateModern } from './tateModern'
import { towerBridge } from './towerBridge'
import { towerOfLondon } from './towerOfLondon'
import { westfield } from './westfield'
import { westminsterAbbey } from './westminsterAbbey'

/**
 * No level has a `leg`, so `ironTower` builds a single shaft of four posts all the way up. With
 * panels of about 14 metres, the sections of 60, 80 and 79 metres round to 4, 6 and 6 panels. A
 * `leg` on a lower level would split the section above it into four separate legs.
 */
const transmitter: Shape = (s) =>
  ironTower(
    s,
    [
      { y: 0, reach: 16 },
      { y: 60, reach: 10 },
      { y: 140, reach: 4.4 },
      { y: 219, reach: 0.7 },
    ],
    1.3,
    14,
  )

/** Shapes of London's famous landmarks, by the landmark's key. */
export const london: Record<string, Shape> = {
  'way/99100000019': nationalGallery,
  'relation/99100000066': britishMuseum,
  'way/99100000067': senateHouse,
  'way/99100000102': lloyds,
  'way/99100000114': bailey,
  'way/99100000131': globeTheatre,
  'way/99100000132': footbridge, // Millennium Bridge
  'way/99100000139': warship, // HMS Belfast
  'node/99100000161': pools(basins['node/99100000161']), // Diana, Princess of Wales Memorial Fountain
  'way/99100000166': suspensionBridge({ span: 117, tower: steelTower }), // Albert Bridge
  'way/99100000175': suspensionBridge({ span: 122, tower: steelTower }), // Hammersmith Bridge
  'relation/1567699': parliament,
  'way/99100000001': victoriaTower,
  'node/1802652184': bigBen,
  'way/99100000002': westminsterAbbey,
  'relation/99100000009': buckinghamPalace,
  'way/5022282': btTower,
  'way/99100000072': stPancras,
  'way/99100000087': stPauls,
  'way/99100000096': walkieTalkie,
  'way/99100000097': gherkin,
  'way/99100000098': cheesegrater,
  'way/99100000099': bishopsgate,
  'way/99100000103': scalpel,
  'relation/99100000117': towerOfLondon,
  'way/99100000118': towerBridge,
  'way/204068874': londonEye,
  'way/99100000130': tateModern,
  'way/99100000136': shard,
  'relation/99100000146': battersea,
  'way/99100000150': royalAlbertHall,
  'relation/99100000152': naturalHistoryMuseum,
  'relation/99100000179': westfield,
  'way/99100000201': transmitter, // Crystal Palace
  'way/99100000219': oneCanadaSquare,
  'relation/99100000243': londonStadium,
  'way/99100000244': orbit,
}
