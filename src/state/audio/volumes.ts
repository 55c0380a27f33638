import { readStoredRecord, storeValue } from '@/core/storage'

/** Volumes in percent. A change to the volume of a group also sets those of its members. */
export const VOLUME_DEFAULTS = {
  master: 100,
  soundEffects: 100, // volume of a group
  voice: 100, // volume of a group
  inGameSong: 40,
  titleScreenTheme: 40,
  ambientLoop: 100,
  confirmSound: 30,
  birdseedSound: 52,
  menuStartSound: 40,
  menuBackSound: 40,
  mapSelectSound: 40,
  areaDiscoverSound: 35,
  playerCoo: 35,
  npcReplyCoo: 10,
}

export type VolumeKey = keyof typeof VOLUME_DEFAULTS

export const VOLUME_GROUPS: Partial<Record<VolumeKey, readonly VolumeKey[]>> = {
  soundEffects: [
    'ambientLoop',
    'birdseedSound',
    'mapSelectSound',
    'areaDiscoverSound',
    'confirmSound',
    'menuStartSound',
    'menuBackSound',
  ],
  voice: ['playerCoo', 'npcReplyCoo'],
}

const STORAGE_KEY = 'dunmerrow_volume_settings_v3'

export const volumes = { ...VOLUME_DEFAULTS, ...readStoredRecord<typeof VOLUME_DEFAULTS>(STORAGE_KEY) }

export const getVolumeSetting = (key: VolumeKey): number => volumes[key]

/** Sets a volume. That of a group also sets all its members, to their defaults scaled by it. */
export function changeVolume(key: VolumeKey, percent: number): void {
  volumes[key] = percent
  for (const member of VOLUME_GROUPS[key] ?? []) volumes[member] = Math.round((VOLUME_DEFAULTS[member] * percent) / 100)
  if (key === 'inGameSong') volumes.titleScreenTheme = percent
  storeValue(STORAGE_KEY, JSON.stringify(volumes))
}
