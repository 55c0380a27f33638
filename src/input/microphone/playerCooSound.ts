import { Howl } from 'howler'
import { fileAddress } from '@/core/fileAddress'
import { setPlayerCooVolumeListener } from '@/state/audio/AudioManager'

const LOUDEST = 0.3

/**
 * Sound of the player's coo. The player can't coo again while it plays, so its length is the pause between two coos.
 */
export const playerCooSound = new Howl({ src: fileAddress('audio/playercoo.mp3') })

setPlayerCooVolumeListener((volume) => playerCooSound.volume(LOUDEST * volume))
