import { fileVersions } from './carried'

/**
 * Where a file of the asset tree ("./tiles/paris/…") is read. A build adds a hash of what its folder holds: where a server
 * says nothing about it, browsers keep files for days, and would mix those of two versions.
 */
export function fileAddress(path: string): string {
  const [folder, city] = path.replace('./', '').split('/')
  const version = fileVersions[`${folder}/${city}`] ?? fileVersions[folder]
  return version && !path.includes('?') ? `${path}?${version}` : path
}
