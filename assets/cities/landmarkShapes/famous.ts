/*
 * Gathers shapes from the city folders and the general ones into one table, from a landmark's key
 * to the function that draws it. Drawing happens later, when a caller runs the function with a
 * sculptor. The suspensionBridge entries differ: that call runs while the table is built and
 * returns a shape for the given span and tower. Some shapes serve several keys, such as
 * greekTemple, so a change there shows at all of them. The Amsterdam entries repeat the table in
 * amsterdam/index.ts, without begijnhof, and need the same edits. A key that is absent gives
 * undefined, although the type promises a Shape.
 */
import {
  adamTower,
  beursVanBerlage,
  canalHouse,
  centralStation,
  drawbridge,
  eyeFilmmuseum,
  nemo,
  rijksmuseum,
  royalPalace,
  seaMuseum,
  tuschinski,
} from './amsterdam/buildings'
import { oldTower, oudeKerk, saintNicholas, weighHouse, westerkerk, zuiderkerk } from './amsterdam/steeples'
import { churchWithSpires } from './church'
import { greekTemple } from './greekTemple'
import { ironTower } from './ironTower'
import { battersea } from './london/battersea'
import { btTower } from './london/btTower'
import { buckinghamPalace } from './london/buckinghamPalace'
import { bishopsgate, cheesegrater, gherkin, oneCanadaSquare, scalpel, shard, walkieTalkie } from './london/cityTowers'
import { londonEye } from './london/londonEye'
import { bailey, britishMuseum, globeTheatre, lloyds, nationalGallery, senateHouse } from './london/museums'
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
import { grandCentral, guggenheim, libraryWithLions, oculus, unisphere, vessel } from './nyc/sights'
import { statueOfLiberty } from './nyc/statueOfLiberty'
import {
  bankOfAmerica,
  chrysler,
  citigroup,
  deutscheBankCenter,
  empireState,
  flatiron,
  hudsonYards,
  metLifeBuilding,
  metLifeTower,
  municipalBuilding,
  oneVanderbilt,
  oneWorldTrade,
  parkAvenue432,
  rockefeller,
  steinwayTower,
  unitedNations,
  via57,
  woolworth,
} from './nyc/towers'
import { arcDeTriomphe } from './paris/arcDeTriomphe'
import { parisCityHall } from './paris/cityHall'
import { invalides, invalidesDome, pantheon, sacreCoeur } from './paris/domes'
import { eiffelTower } from './paris/eiffelTower'
import { louvre, louvrePyramid } from './paris/louvre'
import { moulinRouge } from './paris/moulinRouge'
import { chaillot, grandeArche, grandPalais, montparnasse, nationalLibrary, orsay } from './paris/museums'
import { notreDame } from './paris/notreDame'
import { palaisGarnier } from './paris/palaisGarnier'
import { pompidou } from './paris/pompidou'
import { sainteChapelle } from './paris/sainteChapelle'
import { cnit, geode, vincennes, vuitton } from './paris/sights'
import type { Shape } from './Sculptor'
import { archBridge, cantileverBridge } from './steelBridges'
import { steelTower, stoneTower, suspensionBridge } from './suspensionBridge'
import {
  budokan,
  dietBuilding,
  edoMuseum,
  flameHall,
  imperialPalace,
  internationalForum,
  nikolaiCathedral,
  thunderGate,
  tokyoDome,
  tokyoStation,
  yoyogiGymnasium,
} from './tokyo/halls'
import { artCenter, castleGate, clockHall, robot, saintMarys, sunplaza, wako } from './tokyo/sights'
import { tokyoTower } from './tokyo/tokyoTower'
import {
  bigSight,
  cocoonTower,
  docomoTower,
  fujiTelevision,
  metropolitanGovernment,
  moriTower,
  skytree,
} from './tokyo/towers'
import { carrier, warship } from './warship'

/**
 * A lattice mast of fixed size, whatever the landmark measures. The levels go from the ground up,
 * and reach shrinks quickly at first and then more slowly: 0.1 per metre up to 60, 0.07 up to 140
 * and about 0.05 up to the tip at 219. That gives the legs their inward curve, so a new level
 * should keep the order of y and fit between its neighbours. As a const it has to stand above the
 * table, which reads it while it is being built.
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

/** Landmarks that everybody knows, by their key. */
export const famous: Record<string, Shape> = {
  // London
  'way/99100000019': nationalGallery,
  'relation/99100000066': britishMuseum,
  'way/99100000067': senateHouse,
  'way/99100000102': lloyds,
  'way/99100000114': bailey,
  'way/99100000131': globeTheatre,
  'way/99100000139': warship, // HMS Belfast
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
  'way/99100000201': transmitter, // Crystal Palace
  'way/99100000219': oneCanadaSquare,
  'way/99100000244': orbit,
  // Paris
  'way/99300000103': geode,
  'relation/99300000108': vincennes,
  'way/99300000123': vuitton,
  'way/99300000127': cnit,
  'way/99300000001': notreDame,
  'way/99300000002': sainteChapelle,
  'relation/99300000009': louvre,
  'way/99300000010': louvrePyramid,
  'way/99300000021': parisCityHall,
  'way/99300000022': pompidou,
  'way/99300000033': palaisGarnier,
  'way/99300000038': greekTemple, // Palais Brongniart
  'way/99300000039': greekTemple, // La Madeleine
  'relation/99300000043': grandPalais,
  'relation/99300000052': chaillot,
  'way/99300000053': sacreCoeur,
  'way/99300000055': moulinRouge,
  'way/99300000060': orsay,
  'way/99300000061': greekTemple, // Palais Bourbon
  'relation/99300000062': invalides,
  'way/99300000063': invalidesDome,
  'way/99300000075': greekTemple, // Odéon
  'way/99300000078': pantheon,
  'way/99300000091': montparnasse,
  'relation/99300000096': nationalLibrary,
  'way/99300000125': grandeArche,
  'way/5013364': eiffelTower,
  'way/226413508': arcDeTriomphe,
  // New York
  'way/99200000075': carrier, // Intrepid
  'way/99200000001': grandCentral,
  'way/99200000004': oculus,
  'way/99200000028': suspensionBridge({ span: 486, tower: stoneTower }), // Brooklyn Bridge
  'way/99200000029': suspensionBridge({ span: 448, tower: steelTower }), // Manhattan Bridge
  'way/99200000030': suspensionBridge({ span: 488, tower: steelTower }), // Williamsburg Bridge
  'way/99200000031': cantileverBridge, // Queensboro Bridge
  'way/99200000032': archBridge, // Hell Gate Bridge
  'way/99200000033': suspensionBridge({ span: 421, tower: steelTower }), // Robert F. Kennedy Bridge
  'way/99200000035': suspensionBridge({ span: 701, tower: steelTower }), // Bronx–Whitestone Bridge
  'way/99200000061': empireState,
  'way/99200000062': oneWorldTrade,
  'relation/99200000063': rockefeller,
  'way/99200000064': oneVanderbilt,
  'way/99200000065': hudsonYards,
  'way/99200000066': vessel,
  'way/99200000073': guggenheim,
  'way/99200000080': unisphere,
  'way/99200000093': churchWithSpires, // St. Patrick's
  'way/99200000100': libraryWithLions,
  'way/99200000116': chrysler,
  'way/99200000117': flatiron,
  'way/99200000118': woolworth,
  'way/99200000119': metLifeBuilding,
  'way/99200000120': metLifeTower,
  'way/99200000121': parkAvenue432,
  'way/99200000123': steinwayTower,
  'way/99200000124': bankOfAmerica,
  'way/99200000126': citigroup,
  'way/99200000129': deutscheBankCenter,
  'way/99200000132': municipalBuilding,
  'way/99200000136': via57,
  'relation/99200000146': unitedNations,
  'custom/Statue of Liberty': statueOfLiberty,
  // Amsterdam
  'relation/99500000001': centralStation,
  'way/99500000009': royalPalace,
  'way/99500000012': weighHouse,
  'way/99500000013': oldTower, // Munttoren
  'way/99500000014': oldTower, // Montelbaanstoren
  'way/99500000015': drawbridge, // Magere Brug
  'way/99500000017': beursVanBerlage,
  'way/99500000022': tuschinski,
  'way/99500000025': canalHouse, // Anne Frank
  'node/250624673': canalHouse, // Rembrandt
  'relation/99500000026': rijksmuseum,
  'way/99500000029': nemo,
  'way/99500000030': seaMuseum,
  'way/99500000033': eyeFilmmuseum,
  'way/99500000034': adamTower,
  'way/99500000035': westerkerk,
  'way/99500000036': oudeKerk,
  'way/99500000038': zuiderkerk,
  'way/99500000039': saintNicholas,
  // Tokyo
  'relation/99400000006': clockHall, // University of Tokyo
  'relation/99400000007': clockHall, // Waseda University
  'node/99400000017': robot,
  'node/99400000036': castleGate, // Sakuradamon
  'way/99400000077': saintMarys,
  'way/99400000091': artCenter,
  'way/99400000107': wako,
  'way/99400000118': sunplaza,
  'relation/99400000001': imperialPalace,
  'relation/99400000002': tokyoStation,
  'relation/99400000008': bigSight,
  'node/99400000015': thunderGate,
  'way/99400000056': suspensionBridge({ span: 570, tower: steelTower }), // Rainbow Bridge
  'way/99400000057': cantileverBridge, // Tokyo Gate Bridge
  'way/99400000074': nikolaiCathedral,
  'way/99400000088': skytree,
  'way/99400000090': edoMuseum,
  'way/99400000100': metropolitanGovernment,
  'way/99400000102': moriTower,
  'way/99400000104': docomoTower,
  'way/99400000105': cocoonTower,
  'way/99400000109': internationalForum,
  'way/99400000110': tokyoDome,
  'way/99400000113': yoyogiGymnasium,
  'way/99400000114': budokan,
  'way/99400000115': fujiTelevision,
  'way/99400000116': flameHall,
  'way/99400000121': dietBuilding,
  'relation/4247312': tokyoTower,
}
