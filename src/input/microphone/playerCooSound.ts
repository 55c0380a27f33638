import { Howl } from 'howler'
import { fileAddress } from '@/core/fileAddress'
import { setPlayerCooVolumeListener } from '@/state/audio/AudioManager'

const LOUDEST = 0.3

/** The player's own coo. While it plays there is no other: its length is the pause between two coos. */
export const playerCooSound = new Howl({ src: fileAddress('audio/playercoo.mp3') })

setPlayerCooVolumeListener((volume) => playerCooSound.volume(LOUDEST * volume))
