import { LoaderUtils } from 'three'
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'

/**
 * Loads the scenes of tiles. `GLTFLoader` itself reads a file in small pieces to report its progress. Reading it as a whole
 * takes half the time until a tile is visible.
 */
export class TileLoader extends GLTFLoader {
  override async loadAsync(url: string): Promise<GLTF> {
    const answer = await fetch(this.manager.resolveURL(url))
    if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`)
    return this.parseAsync(await answer.arrayBuffer(), LoaderUtils.extractUrlBase(url))
  }
}
