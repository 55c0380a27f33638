import type { CapsuleParams } from './capsuleParams'

/**
 * Shares one record of parameters among all parts of the studio. A part is refreshed after a change of any parameter
 * that it has ever read.
 */
export class ParamReaders {
  readonly #readersOf = new Map<PropertyKey, Set<() => void>>()
  readonly #all = new Set<() => void>()

  constructor(
    readonly params: CapsuleParams,
    /** Called after every change, when all readers have been refreshed. */
    readonly changed = () => {},
  ) {}

  /**
   * Adds a reader, and returns the parameters for it. `refresh` is called after a change of any value that was ever
   * read from there.
   */
  add(refresh: (params: CapsuleParams) => void): CapsuleParams {
    const update = () => refresh(view)
    const view = new Proxy(this.params, {
      get: (params, name) => {
        const readers = this.#readersOf.get(name)
        if (readers) readers.add(update)
        else this.#readersOf.set(name, new Set([update]))
        return Reflect.get(params, name)
      },
    })
    this.#all.add(update)
    return view
  }

  /** Refreshes the readers of these parameters, each once, in the order in which they were added. */
  notify(...names: readonly string[]): void {
    const concerned = names.map((name) => this.#readersOf.get(name))
    for (const update of this.#all) if (concerned.some((readers) => readers?.has(update))) update()
    this.changed()
  }

  notifyAll(): void {
    for (const update of this.#all) update()
    this.changed()
  }
}
