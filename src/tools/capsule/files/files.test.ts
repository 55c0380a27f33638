import { expect, test } from 'vitest'
import { imageName, slugifyLabel } from './fileNames'
import { writeIcns } from './icns'

test.each([
  ['Header Alt 2', 'header_alt_2'],
  ['16:9 - With Logo', '16_9_with_logo'],
  [' Zoduzu! ', 'zoduzu'],
  ['鳩', 'element'],
])('%s becomes %s', (label, slug) => {
  expect(slugifyLabel(label)).toBe(slug)
  expect(slugifyLabel(slug)).toBe(slug)
})

test.each([
  ['capsule', {}, 'capsule_16:9 - no logo_1920x1080.png'],
  ['capsule', { hideSilhouette: true, hiRes: true }, 'capsule_no_silhouette_hires_16:9 - no logo_1920x1080.png'],
  ['logo', { hiRes: true }, 'logo_hires_16:9 - no logo_1920x1080.png'],
] as const)('a %s is named after what it shows', (stem, options, name) => {
  expect(imageName(stem, options, '16:9 - No Logo', { width: 1920, height: 1080 })).toBe(name)
})

test('an ICNS file holds its own length and that of each picture', () => {
  const file = Buffer.from(
    writeIcns([
      { size: 16, png: Uint8Array.of(1, 2, 3) },
      { size: 1024, png: Uint8Array.of(4) },
    ]),
  )
  expect(file.toString('latin1')).toBe('icns\0\0\0\x1cicp4\0\0\0\x0b\x01\x02\x03ic10\0\0\0\x09\x04')
})
