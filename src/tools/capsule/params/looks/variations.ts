import type { CapsuleLook } from '../capsuleParams'
import { colorSchemes } from '../colorSchemes'
import { libraryHero, main, titleSigns } from './capsules'
import { coldHaze, paleSun } from './headers'

// The places of other looks at other times of day, for pages that show several pictures.

const goldenNewYork: CapsuleLook = { ...coldHaze, ...colorSchemes['Golden Hour'], frameColor: '#fff4dc' }
const blueNewYork: CapsuleLook = { ...coldHaze, ...colorSchemes['Blue Hour'], frameColor: '#c8d2ee', windowWarmth: 0.5 }
const roseLondon: CapsuleLook = { ...paleSun, ...colorSchemes['Rose Gold'], frameColor: '#fffcf5' }
const greenLondon: CapsuleLook = { ...paleSun, ...colorSchemes.Emerald, frameColor: '#f4fff4' }
const goldenLondon: CapsuleLook = { ...paleSun, ...colorSchemes['Golden Hour'], frameColor: '#fff4dc' }

/** The look `libraryHero` for a picture that is less wide. */
const wideEvening: CapsuleLook = { ...libraryHero, flyingPigeonX: -4.1 }
const eveningWithLogo: CapsuleLook = {
  ...libraryHero,
  ...titleSigns,
  showSigns: true,
  poleY: -5.4,
  poleHeight: 8.7,
  showForegroundPigeons: false, // they would fly over the letters
  flyingPigeonX: 4.1,
  flyingPigeonY: 1.9,
  flyingPigeonScale: 3.6,
}

export const variations = {
  'Header Alt 2': goldenNewYork,
  'Header Alt 3': blueNewYork,
  'Header Alt 5': roseLondon,
  'Header Alt 6': greenLondon,
  'Header Alt 7': goldenLondon,
  '16:9': main,
  '16:9 - With Logo': eveningWithLogo,
  '16:9 - No Logo': wideEvening,
}
