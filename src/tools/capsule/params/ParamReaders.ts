import type { CapsuleParams } from './capsuleParams'

/** Everything in the studio looks at the same parameters, and hears when one has changed that it has ever looked at. */
export class ParamReaders {
  readonly #readersOf = new Map<PropertyKey, Set<() => void>>()
  readonly #all = new Set<() => void>()

  constructor(
    readonly params: CapsuleParams,
    /** Hears of every change, when all readers have followed it. */
    readonly changed = () => {},
  ) {}

  /** The parameters for one reader. Whatever it reads there, even much later, has it refreshed after a change. */
  add(refresh: (params: CapsuleParams) => void): CapsuleParams {
    const tell = () => refresh(view)
    const view = new Proxy(this.params, {
      get: (params, name) => {
        const readers = this.#readersOf.get(name)
        if (readers) readers.add(tell)
        else this.#readersOf.set(name, new Set([tell]))
        return Reflect.get(params, name)
      },
    })
    this.#all.add(tell)
    return view
  }

  /** Once each, in the order in which they came. */
  notify(...names: readonly string[]): void {
    const concerned = names.map((name) => this.#readersOf.get(name))
    for (const tell of this.#all) if (concerned.some((readers) => readers?.has(tell))) tell()
    this.changed()
  }

  notifyAll(): void {
    for (const tell of this.#all) tell()
    this.changed()
  }
}
