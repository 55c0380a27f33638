import type { Shape } from '../Sculptor'
import {
  adamTower,
  begijnhof,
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
} from './buildings'
import { oldTower, oudeKerk, saintNicholas, weighHouse, westerkerk, zuiderkerk } from './steeples'

/** Shapes of Amsterdam's famous landmarks, by the landmark's key. */
export const amsterdam: Record<string, Shape> = {
  'relation/99500000001': centralStation,
  'way/99500000009': royalPalace,
  'way/99500000012': weighHouse,
  'way/99500000013': oldTower, // Munttoren
  'way/99500000014': oldTower, // Montelbaanstoren
  'way/99500000015': drawbridge, // Magere Brug
  'way/99500000016': begijnhof,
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
}
