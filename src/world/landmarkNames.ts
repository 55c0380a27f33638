/**
 * Normalizes the name of a landmark for comparison, since maps, tables and meshes spell it differently: "St Paul's" and
 * "St_Pauls".
 */
export const normalizeLandmarkName = (name: string | null | undefined): string =>
  (name ?? '')
    .toLowerCase()
    .normalize('NFD')
    .replace(/[^a-z0-9_\s]/g, '')
    .replace(/\s+/g, '_')
