import { rectangle, type Shape } from './Sculptor'

/** A tower of storeys that grow smaller, each under a roof of its own, with a mast on top. */
export const pagoda: Shape = (s, { width, depth, height }) => {
  const storeys = 5
  const storey = (0.78 * height) / storeys
  for (let i = 0; i < storeys; i++) {
    const share = 1 - 0.09 * i
    const y = i * storey
    s.box(0, 0, 0.6 * width * share, 0.6 * depth * share, y, y + 0.6 * storey)
    s.loft([
      { y: y + 0.55 * storey, outline: rectangle(0, 0, width * share, depth * share) },
      { y: y + storey, outline: rectangle(0, 0, 0.5 * width * share, 0.5 * depth * share) },
    ])
  }
  s.box(0, 0, 0.6, 0.6, 0.78 * height, height)
}
