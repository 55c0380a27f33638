import { churchWithSpires } from '../church'
import { elevatedStation } from '../elevatedStation'
import type { Shape } from '../Sculptor'
import { arena } from '../stadium'
import { archBridge, cantileverBridge } from '../steelBridges'
import { steelTower, stoneTower, suspensionBridge } from '../suspensionBridge'
import { carrier } from '../warship'
import { highLine, littleIsland, memorialPools } from './parks'
import { grandCentral, guggenheim, libraryWithLions, oculus, unisphere, vessel } from './sights'
import { statueOfLiberty } from './statueOfLiberty'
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
} from './towers'

/** Shapes of New York's famous landmarks, by the landmark's key. */
export const nyc: Record<string, Shape> = {
  'way/99200000075': carrier, // Intrepid
  'way/99200000001': grandCentral,
  'way/99200000004': oculus,
  'way/99200000006': elevatedStation, // Harlem
  'node/99200000014': elevatedStation, // 161st Street
  'node/99200000015': elevatedStation, // Jackson Heights
  'node/99200000017': elevatedStation, // Mets
  'node/99200000018': elevatedStation, // Court Square
  'node/99200000019': elevatedStation, // Queensboro Plaza
  'node/99200000020': elevatedStation, // Broadway Junction
  'node/99200000021': elevatedStation, // Astoria
  'node/99200000024': elevatedStation, // Parkchester
  'node/99200000025': elevatedStation, // Woodside
  'node/99200000026': elevatedStation, // Myrtle Avenue
  'way/99200000028': suspensionBridge({ span: 486, tower: stoneTower }), // Brooklyn Bridge
  'way/99200000029': suspensionBridge({ span: 448, tower: steelTower }), // Manhattan Bridge
  'way/99200000030': suspensionBridge({ span: 488, tower: steelTower }), // Williamsburg Bridge
  'way/99200000031': cantileverBridge, // Queensboro Bridge
  'way/99200000032': archBridge, // Hell Gate Bridge
  'way/99200000033': suspensionBridge({ span: 421, tower: steelTower }), // Robert F. Kennedy Bridge
  'way/99200000035': suspensionBridge({ span: 701, tower: steelTower }), // Bronx–Whitestone Bridge
  'way/99200000147': suspensionBridge({ span: 190, tower: steelTower }), // Kosciuszko Bridge
  'way/99200000050': memorialPools,
  'way/99200000061': empireState,
  'way/99200000062': oneWorldTrade,
  'relation/99200000063': rockefeller,
  'way/99200000064': oneVanderbilt,
  'way/99200000065': hudsonYards,
  'way/99200000066': vessel,
  'way/99200000067': highLine,
  'way/99200000068': littleIsland,
  'way/99200000073': guggenheim,
  'way/99200000080': unisphere,
  'way/99200000084': arena, // Madison Square Garden
  'way/99200000085': arena, // Barclays Center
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
}
