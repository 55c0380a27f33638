import { expect, test } from 'vitest'
import { ASIAN_FONTS, type AsianLanguage, charactersOf } from './characters'
import held from './held.json'

test.each(Object.keys(ASIAN_FONTS) as AsianLanguage[])('%s has a glyph for all that it says', async (language) => {
  const missing = [...(await charactersOf(language))].filter((character) => !held[language].includes(character))
  expect(missing.join(''), 'npm run cut-fonts writes the fonts anew').toBe('')
})
