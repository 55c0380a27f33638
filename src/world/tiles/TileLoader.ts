import { LoaderUtils } from 'three'
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'

/**
 * Reads the scenes of tiles, each file in one piece. `GLTFLoader` reads files in many small pieces to report its progress,
 * and each piece interrupts the flight.
 */
export class TileLoader extends GLTFLoader {
  override async loadAsync(url: string): Promise<GLTF> {
    const answer = await fetch(this.manager.resolveURL(url))
    if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`)
    return this.parseAsync(await answer.arrayBuffer(), LoaderUtils.extractUrlBase(url))
  }
}
