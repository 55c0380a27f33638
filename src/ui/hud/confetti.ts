/*
 * Makes a burst of confetti as plain data: chance settles each piece's target, spin, size and
 * timing once, as CSS custom properties with units. No state is kept, so the caller's `burstId`
 * must tell bursts apart.
 */
import { pick } from '@/core/prng'

const WHITE = ['#ffffff']
const COLORFUL = [
  '#FF1744',
  '#FF9100',
  '#FFEA00',
  '#00E676',
  '#00B0FF',
  '#D500F9',
  '#F50057',
  '#651FFF',
  '#00BFA5',
  '#FF6D00',
  '#76FF03',
  '#40C4FF',
]
const SHAPES = ['square', 'rect', 'circle'] as const
const PARTICLES = 100

/** A piece of confetti. Its end is known from the start, so that CSS alone moves it. */
export interface Particle {
  readonly id: string
  readonly burstId: number
  readonly shape: (typeof SHAPES)[number]
  readonly style: Readonly<Record<`--${string}`, string>>
}

const between = (least: number, most: number) => least + (most - least) * Math.random()

export function createBurst(burstId: number, isColorful: boolean): Particle[] {
  return Array.from({ length: PARTICLES }, (_, i) => {
    const direction = between(0, 2 * Math.PI)
    // An angle and a distance, rather than random x and y, make the burst round, with no piece
    // ending within 150px.
    const distance = between(150, 500)
    // Both angles build on this one: from 90deg, a change of -540 ends at -450deg.
    const turn = between(0, 360)
    return {
      id: `${burstId}-${i}`,
      burstId,
      shape: pick(SHAPES),
      style: {
        '--color': pick(isColorful ? COLORFUL : WHITE),
        '--x': `${distance * Math.cos(direction)}px`,
        '--y': `${distance * Math.sin(direction)}px`,
        '--from': `${turn}deg`,
        '--to': `${turn + between(-540, 540)}deg`,
        '--size': `${between(10, 22)}px`,
        '--duration': `${between(1.2, 2)}s`,
        '--delay': `${between(0, 0.15)}s`,
      },
    }
  })
}
