import type { CapsuleLook } from '../capsuleParams'

/** A sky full of birds, for pictures that are wide and have no signs. */
export const crowds: CapsuleLook = {
  pigeonCount: 44,
  pigeonX: -11,
  pigeonSpreadX: 18,
  pigeonSpreadZ: 12,
  fgPigeonCount: 60,
  fgPigeonScale: 0.48,
  fgPigeonX: -2,
  fgPigeonY: 2.5,
  fgPigeonSpreadX: 29,
  fgPigeonSpreadY: 2,
  closePigeonCount: 30,
  closePigeonScale: 1.18,
  closePigeonY: 2,
  closePigeonSpreadX: 24,
  closePigeonSpreadY: 9,
  closePigeonSpreadZ: 3,
}
