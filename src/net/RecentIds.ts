/** The last ids that came by, the oldest first. Each counts once. */
export class RecentIds extends Set<string> {
  constructor(readonly most: number) {
    super()
  }

  /** False: it is known already. */
  remember(id: string): boolean {
    if (this.has(id)) return false
    this.add(id)
    const [oldest] = this
    if (this.size > this.most) this.delete(oldest)
    return true
  }
}
