/** Makes one kind of files for the asset tree. The same path always gives the same bytes. */
export interface AssetBuilder {
  /** Files that are made before the game starts, as paths in the asset tree ("audio/coo.mp3"). */
  readonly files: readonly string[]
  /** Whether a path that isn't among `files` can be made when it is requested. */
  offers?(path: string): boolean
  /** The content of a file. Null if there is no such file. */
  make(path: string): Promise<Uint8Array | null>
  /**
   * Files of this repository that the builder reads. After a change to them its files are made anew, as after a change
   * to its code.
   */
  readonly reads?: readonly string[]
  /** Which files belong to which city. Without this all files are made anew after a change for one city. */
  readonly cities?: ByCity
}

/**
 * Says which files belong to which city, so that a change makes only those anew that depend on it. Modules and texts in
 * a folder or a file with a city's name ("sketches/paris/…") count for that city alone, and for those whose own modules
 * import them.
 */
export interface ByCity {
  /** Names of cities as they stand in paths of modules. */
  readonly names: readonly string[]
  /** The city to which a made file belongs, by its path in the asset tree. */
  of(path: string): string
  /**
   * All that a city's files depend on in the game's own tables. Without it they are made anew after any change to
   * these.
   */
  facts?(city: string): unknown
}
