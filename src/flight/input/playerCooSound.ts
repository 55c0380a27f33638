import { Howl } from 'howler'

/** The player's own coo. While it plays there is no other: its length is the pause between two coos. */
export const playerCooSound = new Howl({ src: ['audio/playercoo.mp3'], volume: 0.3 })
