/** `/capsule`, also where a server knows only the game's own address: `/#capsule`. */
export const isCapsulePage = ({ pathname, hash }: Pick<Location, 'pathname' | 'hash'>): boolean =>
  /^\/capsule\/?$/.test(pathname) || /^#\/?capsule$/.test(hash)
