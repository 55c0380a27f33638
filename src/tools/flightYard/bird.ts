/*
 * Loads one fixed model file, and gives null when loading fails.
 */
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { readModel } from '@/render/models'

export async function loadBird(): Promise<GLTF | null> {
  return readModel('./models/new_pigeon/skinny-test-2.glb').catch(() => null)
}
