import { LoaderUtils, type Object3D } from 'three'
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import type { TileTurn } from '../tileSection'
import { fetchFile } from './tileThread'

/** Loads scenes from files, which it reads in a worker. */
export class TileLoader extends GLTFLoader {
  override async loadAsync(url: string): Promise<GLTF> {
    return this.#parse(url, await this.#read(url))
  }

  /** Loads the scene of a tile. Returns null if the tile was removed meanwhile. */
  async loadTile(url: string, turn: TileTurn): Promise<Object3D | null> {
    const bytes = await this.#read(url)
    return (await turn()) ? (await this.#parse(url, bytes)).scene : null
  }

  async #read(url: string): Promise<ArrayBuffer> {
    const answer = await fetchFile(this.manager.resolveURL(url))
    if (!answer.ok) throw new Error(`The server answered with status ${answer.status}.`)
    return answer.arrayBuffer()
  }

  #parse(url: string, bytes: ArrayBuffer): Promise<GLTF> {
    return this.parseAsync(bytes, LoaderUtils.extractUrlBase(url))
  }
}
