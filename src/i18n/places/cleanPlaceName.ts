const digits = '[0-9０-９]+'
const koreanNumbers = '로쿠|나나|시치|잇|닛|니|산|사|시|욘|오|고|육|칠|하치|팔|규|구|주|십'

/** The number of a block within its district: "Ginza 4-chome", "銀座四丁目", "긴자욘초메". */
const blockSuffix = new RegExp(
  `(?:\\s*${digits}-chome|[0-9０-９一二三四五六七八九十百千]+丁目|(?:${digits}|${koreanNumbers})초메)$`,
  'i',
)
/** The same without a word for it: "銀座4". */
const japaneseWithNumber = new RegExp(
  `^([\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}々ヶケー・のノが]+)${digits}$`,
  'u',
)
/** A park's number is part of its name. */
const parkLike = /(?:公園|パーク|広場|緑地|遊園|号地)$/
const trailingNumber = new RegExp(`\\s+${digits}$`)
/** "Terminal 2" stays "Terminal 2". */
const numberThatCounts = new RegExp(
  `\\b(?:lot|area|unit|room|park|plaza|block|building|bldg|floor|gate|terminal|no\\.?|number)\\s+${digits}$`,
  'i',
)

/**
 * A district's numbered blocks all get the district's name, so that their labels become one.
 * `mapName` is what the map calls a place whose name was translated: it tells whether the number was a block's.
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

/** Of a numbered block. Nothing for any other place. */
function districtOf(name: string): string | undefined {
  const district = withoutBlock(name)
  if (district && district !== name) return district
  const written = japaneseWithNumber.exec(name)?.[1]
  return written && !parkLike.test(written) ? written : undefined
}
