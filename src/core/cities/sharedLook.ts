import { rgb } from './values'

// Values on which most cities agree. Each city spreads them into its own look.

export const litWindows = {
  windowOpacity: 0.85,
  windowWarmColor: rgb(1, 0.68, 0.36),
  windowWarmIntensity: 1.15,
}

export const asphalt = {
  baseColor: rgb(0.7, 0.7, 0.7),
  roadNoiseScale: 40,
  roadEdgeDarkenWidth: 0.06,
}

export const meadow = {
  biomeNoiseScale1: 0.0004,
  biomeNoiseScale2: 0.0007,
  biomeNoiseScale3: 0.0012,
  patchNoiseScale: 0.003,
  detailNoiseScale: 0.008,
  patchStrength: 0.06,
  detailStrength: 0.04,
}
