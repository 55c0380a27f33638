import { basins } from '../basins'
import { footbridge } from '../bridge'
import { pools } from '../garden'
import type { Shape } from '../Sculptor'
import { cantileverBridge } from '../steelBridges'
import { steelTower, suspensionBridge } from '../suspensionBridge'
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
} from './halls'
import { artCenter, carousel, castleGate, clockHall, robot, saintMarys, sunplaza, wako } from './sights'
import { tokyoTower } from './tokyoTower'
import {
  bigSight,
  cocoonTower,
  docomoTower,
  fujiTelevision,
  metropolitanGovernment,
  moriTower,
  skytree,
} from './towers'

/** Shapes of Tokyo's famous landmarks, by the landmark's key. */
export const tokyo: Record<string, Shape> = {
  'relation/99400000006': clockHall, // University of Tokyo
  'relation/99400000007': clockHall, // Waseda University
  'node/99400000017': robot,
  'node/99400000036': castleGate, // Sakuradamon
  'way/99400000077': saintMarys,
  'way/99400000091': artCenter,
  'way/99400000094': carousel, // Hanayashiki
  'way/99400000107': wako,
  'way/99400000118': sunplaza,
  'relation/99400000001': imperialPalace,
  'relation/99400000002': tokyoStation,
  'relation/99400000008': bigSight,
  'node/99400000015': thunderGate,
  'node/99400000035': pools(basins['node/99400000035']), // Horikiri Iris Garden
  'way/99400000056': suspensionBridge({ span: 570, tower: steelTower }), // Rainbow Bridge
  'way/99400000057': cantileverBridge, // Tokyo Gate Bridge
  'way/99400000058': footbridge, // Nijubashi Bridge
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
