/*
 * Checks for each language in `ASIAN_FONTS` that held.json lists every character `charactersOf`
 * finds in the game's texts; the font files themselves aren't opened.
 */
import { expect, test } from 'vitest'
import { ASIAN_FONTS, type AsianLanguage, charactersOf } from './characters'
import held from './held.json'

test.each(Object.keys(ASIAN_FONTS) as AsianLanguage[])(
  'the font of %s has a glyph for every character that the game shows',
  async (language) => {
    const missing = [...(await charactersOf(language))].filter((character) => !held[language].includes(character))
    expect(missing.join(''), 'npm run cut-fonts writes the fonts anew').toBe('')
  },
)
