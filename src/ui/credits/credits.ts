/** Part of a paragraph: text, or a link. */
type Part = string | { text: string; url: string }

/** Paragraphs of the credits. The libraries are not among them, because the build lists their licences. */
export const CREDITS: readonly (readonly Part[])[] = [
  ['Cities, birds, sounds and music are made by the game’s own code.'],
  [
    'The outlines of land on the globe come from ',
    { text: 'Natural Earth', url: 'https://www.naturalearthdata.com' },
    ', free for everyone.',
  ],
  [
    'The typeface is ',
    { text: 'Overpass', url: 'https://overpassfont.org' },
    ', with Noto Sans for Asian languages, both under the ',
    { text: 'SIL Open Font License', url: 'https://openfontlicense.org' },
    '.',
  ],
]

export interface Licence {
  name: string
  version: string
  /** Short name of the licence, such as "MIT". */
  identifier: string
  text: string
}

/** Files of licences: for what packages bring along, and for the libraries. */
const LISTS = ['./data/packages.json', './data/libraries.json']

/** Loads the licences of all work by others that this build contains. */
export async function loadLicences(): Promise<Licence[]> {
  const lists = LISTS.map(async (address): Promise<Licence[]> => {
    const answer = await fetch(address, { cache: 'no-cache' })
    return answer.ok ? answer.json() : []
  })
  const settled = await Promise.allSettled(lists)
  const licences = settled.flatMap((list) => (list.status === 'fulfilled' ? list.value : []))
  // Scoped packages come last. They are parts of larger libraries, and less known.
  const isPart = ({ name }: Licence) => Number(name.startsWith('@'))
  return licences.sort((a, b) => isPart(a) - isPart(b))
}
