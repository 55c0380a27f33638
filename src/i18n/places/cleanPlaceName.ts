const digits = '[0-9０-９]+'
const koreanNumbers = '로쿠|나나|시치|잇|닛|니|산|사|시|욘|오|고|육|칠|하치|팔|규|구|주|십'

/** Number of a block at the end of a district's name: "Ginza 4-chome", "銀座四丁目", "긴자욘초메". */
const blockSuffix = new RegExp(
  `(?:\\s*${digits}-chome|[0-9０-９一二三四五六七八九十百千]+丁目|(?:${digits}|${koreanNumbers})초메)$`,
  'i',
)
/** Japanese name with a bare number: "銀座4". */
const japaneseWithNumber = new RegExp(
  `^([\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}々ヶケー・のノが]+)${digits}$`,
  'u',
)
/** End of names of parks, whose number is part of the name. */
const parkLike = /(?:公園|パーク|広場|緑地|遊園|号地)$/
const trailingNumber = new RegExp(`\\s+${digits}$`)
/** Numbers that are part of a name, as in "Terminal 2". */
const numberThatCounts = new RegExp(
  `\\b(?:lot|area|unit|room|park|plaza|block|building|bldg|floor|gate|terminal|no\\.?|number)\\s+${digits}$`,
  'i',
)

/**
 * Removes the number of a block from a name, so that all blocks of a district share one label. `mapName` is the map's
 * own name of a place with a translated name, and shows whether a number is that of a block.
 */
export function cleanPlaceName(name: string, mapName = name): string {
  if (!name) return name
  const district = withoutBlock(name)
  if (district && district !== name) return district
  const mapDistrict = districtOf(mapName)
  if (!mapDistrict) return name

  const unnumbered = name.replace(trailingNumber, '').trim()
  if (unnumbered && unnumbered !== name && !numberThatCounts.test(name)) return unnumbered
  return (!district && blockSuffix.test(name)) || name === mapName ? mapDistrict : name
}

const withoutBlock = (name: string): string => name.replace(blockSuffix, '').trim()

/** District of a numbered block; undefined for any other place. */
function districtOf(name: string): string | undefined {
  const district = withoutBlock(name)
  if (district && district !== name) return district
  const written = japaneseWithNumber.exec(name)?.[1]
  return written && !parkLike.test(written) ? written : undefined
}
