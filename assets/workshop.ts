/** Makes one kind of file of the asset tree. Pure: the same path always gives the same bytes. */
export interface Workshop {
  /** Made before the game starts, as paths in the asset tree ("audio/coo.mp3"). */
  readonly files: readonly string[]
  /** Also made, but only when somebody asks for the path. */
  offers?(path: string): boolean
  /** Null: there is no such file after all. */
  make(path: string): Promise<Uint8Array | null>
  /** Files of this repository that it reads. A change puts the products out of date, like one of what it imports. */
  readonly reads?: readonly string[]
  /** Each city's products go out of date by themselves. */
  readonly cities?: ByCity
}

/**
 * What lies in a folder or a file of a city's name ("sketches/paris/…") counts for that city alone, and for those whose
 * own modules import it.
 */
export interface ByCity {
  readonly names: readonly string[]
  /** The city of a product. */
  of(path: string): string
  /** What its products take from the game's own tables. Without this, whatever stands there counts. */
  facts?(city: string): unknown
}
