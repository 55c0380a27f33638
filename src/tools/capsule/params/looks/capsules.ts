/*
 * Builds the looks of the store and library pictures by spreading smaller looks into one another,
 * where a later value replaces an earlier one. `title` joins the evening scene with both signs;
 * `main`, `small` and `upright` start from it, and `vertical` and `libraryCapsule` start from
 * `upright`. A change in `title` or `titleSigns` therefore reaches several pictures, except where
 * a look further down the chain sets the same value itself.
 */
import type { CapsuleLook } from '../capsuleParams'
import { arrowBoards } from './boards'
import { crowds } from './crowds'
import { boardColors, evening, eveningLight, farFocus, hiddenColors, thinFrame } from './evening'
import { heroBird } from './heroBird'
import { onlySigns } from './onlySigns'

/** Both title signs on their pole. */
export const titleSigns: CapsuleLook = {
  ...arrowBoards,
  ...boardColors,
  sign1X: -2.33,
  sign1Y: 1.1468996751741745,
  sign1Z: 0.5899999999999995,
  sign1RotX: -0.09,
  sign1RotY: -0.019881008653960003,
  sign1RotZ: 0,
  sign1Scale: 1.44,
  sign2X: 1.882315284640865,
  sign2Y: -1.4052127304007758,
  sign2Z: 0.84,
  sign2RotX: -0.13,
  sign2RotY: 0.08011899134604401,
  sign2RotZ: 0,
  sign2Scale: 0.8222203334996747,
  signFaceMetalness: 0.65, // plain white would be overexposed in this light
  signDropShadowEnabled: true,
  bracketExtension: -0.1,
  showPole: true,
  poleX: 0.1277605630351012,
  poleY: -3.4163703120127953,
  poleZ: 0.32999999999999824,
  poleRotY: -0.081592653589793,
  poleRotZ: -0.0515926535897933,
  poleHeight: 6.7,
  poleRadius: 0.165,
}

/** Title signs in front of the skyline, with wires and three flocks. */
const title: CapsuleLook = {
  ...evening,
  ...farFocus,
  ...thinFrame,
  ...titleSigns,
  poleY: -5.4, // its lower end is outside the picture
  poleHeight: 8.7,
  showWires: true,
  pigeonX: 1.5,
  fgPigeonX: 9,
  closePigeonCount: 9,
  closePigeonScale: 0.53,
  closePigeonX: 6,
}

/**
 * The posed bird needs no switch here: `showPigeonSilhouette` is true by default, and `heroBird`
 * leaves it alone. The variation '16:9' is this same object, so a change here shows there too.
 */
export const main: CapsuleLook = {
  ...title,
  ...heroBird,
  pigeonSilhouetteX: 3.12,
  pigeonSilhouetteY: -0.004505416886631475,
  pigeonSilhouetteScale: 1.9769814613095247,
  pigeonSilhouetteRotX: -0.06999999999999999,
  pigeonSilhouetteRotY: -1.00159265359,
}

/**
 * Narrows the view from the evening's 60.175 degrees to 42 at the same camera position, so the
 * picture covers about two thirds of the height: tan 21° / tan 30.09° = 0.38 / 0.58. The places
 * and scales of the signs are tuned to that angle and must change with it. The posed bird has to
 * be switched off, since the defaults show it.
 */
const small: CapsuleLook = {
  ...title,
  cameraFov: 42,
  sign1X: -0.9,
  sign1Y: 0.9,
  sign1Z: 0.59,
  sign1Scale: 1.9,
  sign2X: 2,
  sign2Y: -1.15,
  sign2Scale: 1,
  signScale: 2.2,
  pigeonCount: 20,
  fgPigeonCount: 12,
  closePigeonCount: 6,
  showPigeonSilhouette: false,
}

/** For upright formats: signs one above the other, seen from farther away. */
const upright: CapsuleLook = {
  ...title,
  cameraY: 0.2,
  cameraZ: 7.5,
  swirlCenterY: 0.35,
  sunX: 0.65,
  sunY: 0.25,
  sign1Z: 0.59,
  pigeonSpreadX: 18,
  pigeonSpreadY: 4,
  fgPigeonX: 7,
  fgPigeonSpreadX: 10,
  fgPigeonSpreadY: 8,
  closePigeonX: 5,
  closePigeonSpreadX: 6,
  closePigeonSpreadY: 5,
}

/**
 * Both signs share x = 0.1, which puts one above the other, with the bird between them at y =
 * -0.79. `upright` has no place for the bird, so all of it is set here.
 */
const vertical: CapsuleLook = {
  ...upright,
  ...heroBird,
  sign1X: 0.1,
  sign1Y: 2.8,
  sign1Scale: 1.3,
  sign2X: 0.1,
  sign2Y: -2.2,
  sign2Scale: 0.95,
  signScale: 2.5,
  pigeonSilhouetteX: 0.75,
  pigeonSilhouetteY: -0.79,
  pigeonSilhouetteZ: 0.5,
  pigeonSilhouetteScale: 1.9,
  pigeonSilhouetteRotX: -0.07,
  pigeonSilhouetteRotY: -1.00159265359,
}

/**
 * Adding `hiddenColors` fixes the last scheme colours that `title` leaves open, so another colour
 * scheme changes nothing in this picture; a test relies on that.
 */
const libraryCapsule: CapsuleLook = {
  ...upright,
  ...hiddenColors,
  cameraY: 0.3,
  cameraZ: 7.8,
  swirlCenterY: 0.3,
  sunX: 0.92,
  sunY: 0.41,
  sunSize: 244,
  sign1X: 0.08868984590746265,
  sign1Y: 0.9445095878501131,
  sign1Scale: 0.9257093115131677,
  sign2X: -0.007917714376636464,
  sign2Y: -0.6719627834486457,
  sign2Scale: 0.583776436784769,
  signScale: 2.95,
  poleX: -0.0519692817440488,
  poleY: -6.455542885569653,
  pigeonSpreadX: 16,
  pigeonSpreadY: 5,
  showPigeonSilhouette: false,
}

/** A bird that flies through crowds of others, without signs. */
export const libraryHero: CapsuleLook = {
  ...evening,
  ...farFocus,
  showSigns: false,
  showBrackets: false,
  showPigeonSilhouette: false,
  showFlyingPigeon: true,
  showFlyingPigeonCoo: false,
  flyingPigeonX: -6.55776461106122,
  flyingPigeonY: 1.4648916356404198,
  flyingPigeonZ: 0.49999999999999467,
  flyingPigeonScale: 5,
  flyingPigeonRotY: -3.1415926535897922,
  flyingPigeonRoughness: 1,
  ...crowds,
}

/** Only the signs of the main picture. */
const libraryLogo: CapsuleLook = {
  ...eveningLight,
  ...onlySigns,
  ...titleSigns,
}

/**
 * The keys must be names of formats in `aspectPresets`. The type of `presetLooks` accepts any
 * string, so a misspelt key compiles, and only the tests notice it.
 */
export const capsuleLooks = {
  Small: small,
  Main: main,
  Vertical: vertical,
  'Library Capsule': libraryCapsule,
  'Library Hero': libraryHero,
  'Library Logo': libraryLogo,
}
