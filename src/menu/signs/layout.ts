import type { MenuParams } from '../params'
import type { MenuEntry } from './MenuEntry'
import type { SignRecord } from './SignPost'

/** For developers: how single boards of the first post differ from what their entries say. */
export type SignTuning = Partial<Record<`sign${number}${'Angle' | 'Scale' | 'ArmExtra'}`, number>>

/** From the top, at equal distances. The angle belongs to the place: whoever moves up points where the other did. */
export function layOutMainPost(entries: readonly MenuEntry[], params: MenuParams & SignTuning): SignRecord[] {
  return entries
    .filter(({ board }) => !board.isOnSecondPost)
    .map(({ name, text, board }, i) => ({
      name,
      text,
      direction: board.direction,
      arrow: board.arrow,
      height: params.signStartY - i * params.signSpacing,
      angle: params[`sign${i}Angle`],
      scale: params[`sign${i}Scale`] ?? board.scale,
      armExtra: params[`sign${i}ArmExtra`] ?? board.armExtra,
    }))
}

export function layOutSecondPost(entries: readonly MenuEntry[], params: MenuParams): SignRecord[] {
  return entries
    .filter(({ board }) => board.isOnSecondPost)
    .map(({ name, text }, i) => ({
      name,
      text,
      height: params.secondarySignStartY - i * params.secondarySignSpacing,
    }))
}
