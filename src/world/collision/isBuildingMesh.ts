import type { Mesh } from 'three'

export const isBuildingMesh = ({ visible, userData }: Mesh): boolean =>
  visible && !userData.isWater && userData.cityMaterialType === 'building'
