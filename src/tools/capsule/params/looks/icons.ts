/*
 * Makes one look for both icon formats: the evening scene without signs, and a bird enlarged 14.4
 * times but set back to z = -20. Spreading all three small colour looks fixes the five colours
 * that `evening` leaves open, so no colour scheme alters the icons.
 */
import type { CapsuleLook } from '../capsuleParams'
import { boardColors, evening, hiddenColors, plainFrame } from './evening'
import { heroBird } from './heroBird'

/** A large bird in front of the sun. */
const icon: CapsuleLook = {
  ...evening,
  ...heroBird,
  ...hiddenColors,
  ...boardColors,
  ...plainFrame,
  sunX: 0.49,
  cityscapeX: 215.6348144466587,
  cityscapeY: -96.15740950650277,
  cityscapeRotation: -10.036370614359168,
  cityscapeRotationX: -0.019999999999999945,
  pigeonSilhouetteX: -2.4,
  pigeonSilhouetteY: -6.7,
  pigeonSilhouetteZ: -20,
  pigeonSilhouetteScale: 14.4,
  pigeonSilhouetteRotX: -0.211592653589793,
  pigeonSilhouetteRotY: -0.591592653589793,
  pigeonSilhouetteBaseColor: '#878787',
  pigeonSilhouetteKeyX: 4.5,
  pigeonSilhouetteKeyY: 10,
  pigeonSilhouetteKeyZ: -10,
  pigeonCount: 20,
  pigeonX: 1.5,
  pigeonSpreadX: 16,
  pigeonSpreadY: 5,
  showSigns: false,
  showBrackets: false,
  showForegroundPigeons: false,
  showClosePigeons: false,
  showPerchedPigeons: false,
  showStreetlights: false,
}

/**
 * Both names hold the same object. To let one icon differ, spread `icon` into a new look instead
 * of changing it.
 */
export const iconLooks = { 'Shortcut Icon': icon, 'App Icon': icon }
