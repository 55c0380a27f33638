/** Keeps the `limit` newest entries. A hit does not make an entry newer. */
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

  /** The entry, made now if it isn't there. */
  getOrMake(key: string, make: () => Value): Value {
    const kept = this.get(key)
    if (kept !== undefined) return kept
    const made = make()
    this.set(key, made)
    return made
  }

  /** The same for what is made in steps. Without any when it is there. */
  *prepare(key: string, make: () => Generator<void, Value>): Generator<void, void> {
    if (!this.has(key)) this.set(key, yield* make())
  }
}
