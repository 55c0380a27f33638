import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'

export async function loadBird(): Promise<GLTF | null> {
  return new GLTFLoader().loadAsync('./models/new_pigeon/skinny-test-2.glb').catch(() => null)
}
