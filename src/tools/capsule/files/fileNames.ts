import type { Size } from '../picture/shrinkTo'

/** Turns a label into a part of a file name: "16:9 - With Logo" becomes "16_9_with_logo". */
export const slugifyLabel = (label: string): string =>
  label
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '') || 'element'

export interface ImageOptions {
  readonly hideSilhouette?: boolean
  readonly hiRes?: boolean
}

/**
 * File name of a picture, such as "capsule_hires_main_4928x2824.png". The format's name is only converted to lower
 * case.
 */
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
