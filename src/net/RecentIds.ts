/** A set that keeps only the last `most` ids, the oldest first. */
export class RecentIds extends Set<string> {
  constructor(readonly most: number) {
    super()
  }

  /** Adds an id. Returns false if the set already has it. */
  remember(id: string): boolean {
    if (this.has(id)) return false
    this.add(id)
    const [oldest] = this
    if (this.size > this.most) this.delete(oldest)
    return true
  }
}
