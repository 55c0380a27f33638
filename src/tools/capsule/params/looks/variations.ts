import type { CapsuleLook } from '../capsuleParams'
import { colorSchemes } from '../colorSchemes'
import { libraryHero, main, titleSigns } from './capsules'
import { coldHaze, paleSun } from './headers'

// The same places at other hours, for pages that show several pictures.

const goldenNewYork: CapsuleLook = { ...coldHaze, ...colorSchemes['Golden Hour'], frameColor: '#fff4dc' }
const blueNewYork: CapsuleLook = { ...coldHaze, ...colorSchemes['Blue Hour'], frameColor: '#c8d2ee', windowWarmth: 0.5 }
const roseLondon: CapsuleLook = { ...paleSun, ...colorSchemes['Rose Gold'], frameColor: '#fffcf5' }
const greenLondon: CapsuleLook = { ...paleSun, ...colorSchemes.Emerald, frameColor: '#f4fff4' }
const printedLondon: CapsuleLook = { ...paleSun, ...colorSchemes.Noir, frameColor: '#ffffff' }

/** The wide evening with the signs over it. */
const heroWithLogo: CapsuleLook = { ...libraryHero, ...titleSigns, showSigns: true }

export const variations = {
  'Header Alt 2': goldenNewYork,
  'Header Alt 3': blueNewYork,
  'Header Alt 5': roseLondon,
  'Header Alt 6': greenLondon,
  'Header Alt 7': printedLondon,
  '16:9': main,
  '16:9 - With Logo': heroWithLogo,
  '16:9 - No Logo': libraryHero,
}
