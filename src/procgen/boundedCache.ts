/** A map that keeps only its `limit` newest entries. Reading an entry doesn't make it newer. */
export class BoundedCache<Value> extends Map<string, Value> {
  constructor(readonly limit: number) {
    super()
  }

  override set(key: string, value: Value): this {
    super.set(key, value)
    if (this.size > this.limit) {
      const [oldest] = this.keys()
      this.delete(oldest)
    }
    return this
  }

  /** Returns an entry, and makes it first if it is missing. */
  getOrMake(key: string, make: () => Value): Value {
    const kept = this.get(key)
    if (kept !== undefined) return kept
    const made = make()
    this.set(key, made)
    return made
  }

  /** Makes a missing entry in steps. Takes no step when the entry exists. */
  *prepare(key: string, make: () => Generator<void, Value>): Generator<void, void> {
    if (!this.has(key)) this.set(key, yield* make())
  }
}
