/** Makes names comparable that maps, tables and meshes write differently: "St Paul's" and "St_Pauls". */
export const normalizeLandmarkName = (name: string | null | undefined): string =>
  (name ?? '')
    .toLowerCase()
    .normalize('NFD')
    .replace(/[^a-z0-9_\s]/g, '')
    .replace(/\s+/g, '_')
