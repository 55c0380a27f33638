/** Makes one kind of file of the asset tree. Pure: the same path always gives the same bytes. */
export interface Workshop {
  /** Files and folders of this repository whose change puts the products out of date. */
  readonly sources: readonly string[]
  /** Made before the game starts, as paths in the asset tree ("audio/coo.mp3"). */
  readonly files: readonly string[]
  /** Also made, but only when somebody asks for the path. */
  offers?(path: string): boolean
  /** Null: there is no such file after all. */
  make(path: string): Promise<Uint8Array | null>
}
