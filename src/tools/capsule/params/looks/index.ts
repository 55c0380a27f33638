import type { CapsuleLook } from '../capsuleParams'
import { capsuleLooks } from './capsules'
import { headerLooks } from './headers'
import { iconLooks } from './icons'
import { variations } from './variations'

/** The looks of formats, by the format's name. A format without a look shows the defaults. */
export const presetLooks: Readonly<Record<string, CapsuleLook | undefined>> = {
  ...headerLooks,
  ...capsuleLooks,
  ...iconLooks,
  ...variations,
}
