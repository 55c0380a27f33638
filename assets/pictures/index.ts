/*
 * Ties each picture's path to the function that makes it. `files` offers the paths and `make` runs
 * the function behind one of them, so a new entry in `images` is enough to add a picture.
 */
import type { AssetBuilder } from '../builder'
import { birdIcon, pointingHand, titleLogo } from './drawings'
import { foliageClump } from './foliageClump'
import { chatIcon, musicNoteIcon } from './icons'
import { menuBackground } from './menuBackground'

const images: Record<string, () => Promise<Uint8Array>> = {
  'images/main-menu-bg.jpg': () => menuBackground('wide'),
  'images/main-menu-bg-portrait.jpg': () => menuBackground('upright'),
  'images/main-menu-logo.png': () => titleLogo('Zoduzu', 'Dunmerrow'),
  'images/pigeon-blank.png': birdIcon,
  'images/foliage_clump.webp': foliageClump,
  'images/logo-hand.png': pointingHand,
  'images/discord-icon.svg': chatIcon,
  'images/music-note-icon.svg': musicNoteIcon,
}

/** Makes the pictures for menu, splash screen and HUD. */
export const builder: AssetBuilder = {
  files: Object.keys(images),
  // Calling this with a path that isn't listed in `images` throws.
  make: (path) => images[path](),
}
