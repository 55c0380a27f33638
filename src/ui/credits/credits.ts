/** Words, and links by their addresses. */
type Part = string | { text: string; url: string }

/** Whose work the game shows. The libraries under it are listed by the build. */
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
  /** "MIT" */
  identifier: string
  text: string
}

/** Of the files that packages bring along, and of the libraries. */
const LISTS = ['./data/packages.json', './data/libraries.json']

/** Everything that this very build carries and others have written. */
export async function loadLicences(): Promise<Licence[]> {
  const lists = LISTS.map(async (address): Promise<Licence[]> => {
    const answer = await fetch(address, { cache: 'no-cache' })
    return answer.ok ? answer.json() : []
  })
  const settled = await Promise.allSettled(lists)
  const licences = settled.flatMap((list) => (list.status === 'fulfilled' ? list.value : []))
  const isPart = ({ name }: Licence) => Number(name.startsWith('@')) // of something larger: less known
  return licences.sort((a, b) => isPart(a) - isPart(b))
}
