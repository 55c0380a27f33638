export interface Size {
  readonly width: number
  readonly height: number
}

/** Shrinks a size until no side is longer than `limit`, and rounds it to whole pixels. */
export function shrinkTo({ width, height }: Size, limit: number): Size {
  const share = Math.min(1, limit / width, limit / height)
  return { width: Math.max(1, Math.round(width * share)), height: Math.max(1, Math.round(height * share)) }
}
