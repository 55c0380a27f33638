import { ironTower } from './ironTower'
import { battersea } from './london/battersea'
import { btTower } from './london/btTower'
import { buckinghamPalace } from './london/buckinghamPalace'
import { bishopsgate, cheesegrater, gherkin, oneCanadaSquare, scalpel, shard, walkieTalkie } from './london/cityTowers'
import { londonEye } from './london/londonEye'
import { naturalHistoryMuseum } from './london/naturalHistoryMuseum'
import { orbit } from './london/orbit'
import { bigBen, parliament, victoriaTower } from './london/parliament'
import { royalAlbertHall } from './london/royalAlbertHall'
import { stPancras } from './london/stPancras'
import { stPauls } from './london/stPauls'
import { tateModern } from './london/tateModern'
import { towerBridge } from './london/towerBridge'
import { towerOfLondon } from './london/towerOfLondon'
import { westminsterAbbey } from './london/westminsterAbbey'
import { statueOfLiberty } from './nyc/statueOfLiberty'
import { arcDeTriomphe } from './paris/arcDeTriomphe'
import { eiffelTower } from './paris/eiffelTower'
import type { Shape } from './Sculptor'
import { tokyoTower } from './tokyo/tokyoTower'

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

/** Landmarks that everybody knows, by their key. */
export const famous: Record<string, Shape> = {
  // London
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
  'way/99100000201': transmitter, // Crystal Palace
  'way/99100000219': oneCanadaSquare,
  'way/99100000244': orbit,
  // Paris
  'way/5013364': eiffelTower,
  'way/226413508': arcDeTriomphe,
  // New York
  'custom/Statue of Liberty': statueOfLiberty,
  // Tokyo
  'relation/4247312': tokyoTower,
}
