import { greekTemple } from '../greekTemple'
import type { Shape } from '../Sculptor'
import { arcDeTriomphe } from './arcDeTriomphe'
import { parisCityHall } from './cityHall'
import { invalides, invalidesDome, pantheon, sacreCoeur } from './domes'
import { eiffelTower } from './eiffelTower'
import { louvre, louvrePyramid } from './louvre'
import { moulinRouge } from './moulinRouge'
import { chaillot, grandeArche, grandPalais, montparnasse, nationalLibrary, orsay } from './museums'
import { notreDame } from './notreDame'
import { palaisGarnier } from './palaisGarnier'
import { pereLachaise, placeDesVosges } from './parks'
import { pompidou } from './pompidou'
import { sainteChapelle } from './sainteChapelle'
import { cnit, geode, radioHouse, vincennes, vuitton } from './sights'

/** Shapes of Paris's famous landmarks, by the landmark's key. */
export const paris: Record<string, Shape> = {
  'relation/99300000100': pereLachaise,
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
  'relation/99300000025': placeDesVosges,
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
  'way/99300000070': radioHouse,
  'way/99300000075': greekTemple, // Odéon
  'way/99300000078': pantheon,
  'way/99300000091': montparnasse,
  'relation/99300000096': nationalLibrary,
  'way/99300000125': grandeArche,
  'way/5013364': eiffelTower,
  'way/226413508': arcDeTriomphe,
}
