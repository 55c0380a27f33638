import type { MenuParams } from '../params'
import type { MenuEntry } from './MenuEntry'
import type { SignRecord } from './SignPost'

/** Parameters with which developers change single boards of the first post. They override those of the entries. */
export type SignTuning = Partial<Record<`sign${number}${'Angle' | 'Scale' | 'ArmExtra'}`, number>>

/**
 * The boards of the first post, from the top at equal distances. An angle belongs to the place: a board that moves up
 * points where the one before it did.
 */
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
