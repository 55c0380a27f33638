/** Words, and links by their addresses. */
type Part = string | { text: string; url: string }

const OFL = { text: 'SIL Open Font License', url: 'https://openfontlicense.org' }

/** What the game carries that others have made. A build writes the licences of all its libraries beside the page. */
export const CREDITS: readonly (readonly Part[])[] = [
  [
    'City map data powered by ',
    { text: 'OpenStreetMap', url: 'https://www.openstreetmap.org/about' },
    ', the free, editable map of the world, built by volunteers. Data available under the ',
    { text: 'Open Data Commons Open Database License', url: 'https://opendatacommons.org/licenses/odbl/1-0/' },
    '.',
  ],
  [
    'The outlines of land on the globe come from ',
    { text: 'Natural Earth', url: 'https://www.naturalearthdata.com' },
    '.',
  ],
  ['Set in Overpass and Noto Sans, both under the ', OFL, '.'],
  [
    'Built with Vue, Pinia, Vue I18n, three.js, Draco, howler.js, idb and mitt.',
    ...(import.meta.env.PROD ? [' ', { text: 'All licences', url: './licences.md' }] : []),
  ],
]
