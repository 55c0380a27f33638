import { ellipse, type Outline, rectangle } from './Sculptor'

/** A basin in the ground of a landmark, in the coordinates of its shape. */
export interface Basin {
  outline: Outline
  /** Width of the water if it runs along the outline instead of filling it, metres. */
  stream?: number
  fountain?: { at: Outline[number]; height: number }
}

const fountains: Outline = [
  [34, 0],
  [0, 34],
  [-34, 0],
  [0, -34],
]

/** The basins of landmarks, by the landmark's key. Their shapes add the kerbs, and the ground the water. */
export const basins: Record<string, Basin[]> = {
  // National September 11 Memorial: the places of the two towers
  'way/99200000050': [{ outline: rectangle(31, -31, 50, 50) }, { outline: rectangle(-31, 31, 50, 50) }],
  // Little Island, and the river up to the shore
  'way/99200000068': [
    {
      outline: [
        [45, 82],
        [12, 90],
        [-31, 98],
        [-60, 90],
        [-98, -28],
        [-54, -96],
        [48, -89],
        [94, 18],
        [94, 66],
      ],
    },
  ],
  // Place des Vosges
  'relation/99300000025': fountains.map((at) => ({
    outline: ellipse(...at, 10, 10, 8),
    fountain: { at, height: 4.5 },
  })),
  // Diana, Princess of Wales Memorial Fountain
  'node/99100000161': [{ outline: ellipse(0, 0, 42, 72), stream: 6 }],
  // Horikiri Iris Garden
  'node/99400000035': [-16, 0, 16].map((x) => ({ outline: rectangle(x, 0, 11, 36) })),
}
