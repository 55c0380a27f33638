const FONT = 'url(./fonts/NotoSansJP-cjk-subset-black.woff2)'

/** Font for Tokyo, whose names are Japanese in every language. Null until it is needed. */
let japanese: FontFace | null = null

/**
 * Loads the fonts for the names of a city. Wait for it before creating labels, since their text is drawn only once.
 * Never throws: other fonts replace missing ones.
 */
export async function loadNameFonts(city: string): Promise<void> {
  if (city === 'tokyo' && !japanese) {
    japanese = new FontFace('MapNames', FONT)
    document.fonts.add(japanese)
  }
  const faces = ['700 44px Overpass', '800 44px Overpass', '900 44px Overpass', '900 44px DunmerrowCJK']
  await Promise.allSettled([japanese?.load(), ...faces.map((face) => document.fonts.load(face, 'Aé永한'))])
}
