const FONT = 'url(./fonts/NotoSansJP-cjk-subset-black.woff2)'

/** Japanese, which Tokyo's names are in every language. */
let japanese: FontFace | null = null

/** Names are written once, so their letters must be there before. Never fails: others stand in for what is missing. */
export async function loadNameFonts(city: string): Promise<void> {
  if (city === 'tokyo' && !japanese) {
    japanese = new FontFace('MapNames', FONT)
    document.fonts.add(japanese)
  }
  const faces = ['700 44px Overpass', '800 44px Overpass', '900 44px Overpass', '900 44px DunmerrowCJK']
  await Promise.allSettled([japanese?.load(), ...faces.map((face) => document.fonts.load(face, 'Aé永한'))])
}
