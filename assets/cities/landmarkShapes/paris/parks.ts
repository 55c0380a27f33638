import { basins } from '../basins'
import { lawn, pools } from '../garden'
import { greekTemple } from '../greekTemple'
import { sides, spread } from '../parts'
import type { Shape } from '../Sculptor'
import { statue } from '../statue'

/** A square lawn with the statue of a king and four fountains. */
export const placeDesVosges: Shape = (s, size) => {
  statue(s, { width: 4, depth: 4, height: size.height })
  lawn(s, size)
  pools(basins['relation/99300000025'])(s, size)
}

/** The chapel of the cemetery, among tombs that look like small houses. */
export const pereLachaise: Shape = (s, size) => {
  greekTemple(s, { width: 14, depth: 22, height: size.height })
  for (const side of sides) {
    for (const x of spread(14, 38, 4)) {
      for (const [i, z] of spread(-50, 50, 11).entries())
        s.gabled(side * x, z, 2, 3, 0, 2.2 + (i % 3) / 2, 3.4 + (i % 3) / 2, 'z')
    }
  }
  lawn(s, size)
}
