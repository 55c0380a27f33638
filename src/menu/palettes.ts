import type { MenuParams } from './params'

/**
 * The usual colours, for a scene that has shown those of `MENU_PALETTE_COMPLETED` before. A scene that starts with the
 * usual colours takes them from `MENU_PARAMS`, in which the lamps are warmer.
 */
export const MENU_PALETTE_DEFAULT = {
  skyTopColor: '#d6d1d1',
  skyMidColor: '#e6e6e6',
  skyBottomColor: '#474c62',
  cityscapeTipColor: '#ffffff',
  cityscapeColor: '#040810',
  streetlightColor: '#9a9384',
  perchedPigeonOffsetY: 0.68,
  showStars: false,
  starCount: 182,
  starSize: 2.1,
  starGlow: 20,
  starConcentration: 0,
  starColor: '#ffffff',
  windowsEnabled: false,
  showSun: true,
  sunSize: 83,
  sunGlowSize: 168,
  sunColor: '#fffefa',
  sunX: 0.17,
  sunY: 0.13,
} satisfies Partial<MenuParams>

/** Rose colours for players who have finished every city. */
export const MENU_PALETTE_COMPLETED = {
  skyTopColor: '#e99696',
  skyMidColor: '#f0c8b8',
  skyBottomColor: '#000000',
  cityscapeTipColor: '#c07888',
  cityscapeColor: '#0a0408',
  streetlightColor: '#e0a090',
  perchedPigeonOffsetY: 0.64,
  showStars: true,
  starCount: 120,
  starSize: 2.5,
  starGlow: 6,
  starConcentration: 0.3,
  starColor: '#f0d8d0',
  windowsEnabled: true,
  showSun: true,
  sunSize: 140,
  sunGlowSize: 280,
  sunColor: '#fff0e8',
  sunX: 0.78,
  sunY: 0.15,
} satisfies Pick<MenuParams, keyof typeof MENU_PALETTE_DEFAULT>

/** Colours between which the lower edge of the usual sky drifts. */
export const MENU_SKY_BOTTOM_DEFAULT = ['#3d424f', '#404550', '#3a3f4a', '#434750', '#3c4048']
/** Colours between which the lower edge of the rose sky drifts. */
export const MENU_SKY_BOTTOM_COMPLETED = ['#1a0808', '#0f0505', '#120606', '#0d0404', '#150707']
