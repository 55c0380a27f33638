import type { Size } from '../picture/shrinkTo'

/** "16:9 - With Logo": 16_9_with_logo */
export const slugifyLabel = (label: string): string =>
  label
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '') || 'element'

export interface ImageOptions {
  readonly hideSilhouette?: boolean
  readonly hiRes?: boolean
}

/** capsule_hires_main_4928x2824.png. The format's name stays as it is, but for its capitals. */
export function imageName(
  stem: 'capsule' | 'logo',
  { hideSilhouette, hiRes }: ImageOptions,
  preset: string,
  size: Size,
): string {
  const kind = `${stem}${hideSilhouette ? '_no_silhouette' : ''}${hiRes ? '_hires' : ''}`
  return `${kind}_${preset.toLowerCase()}_${sizeOf(size)}.png`
}

export const sizeOf = ({ width, height }: Size): string => `${width}x${height}`
