import { fileVersions } from './carried'

/**
 * Returns the address at which to load a file of the asset tree ("./tiles/paris/…"). Builds add a hash of the folder's
 * files: browsers may cache files for days, and would otherwise mix those of two versions.
 */
export function fileAddress(path: string): string {
  const [folder, city] = path.replace('./', '').split('/')
  const version = fileVersions[`${folder}/${city}`] ?? fileVersions[folder]
  return version && !path.includes('?') ? `${path}?${version}` : path
}
