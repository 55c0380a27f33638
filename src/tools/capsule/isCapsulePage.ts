/**
 * Whether an address is that of the studio: `/capsule`, or `/#capsule` on servers that only know the game's own
 * address.
 */
export const isCapsulePage = ({ pathname, hash }: Pick<Location, 'pathname' | 'hash'>): boolean =>
  /^\/capsule\/?$/.test(pathname) || /^#\/?capsule$/.test(hash)
