/** Reads or makes a resource. After each `await` it has to check the signal: the poster may not want it any more. */
type Load<Source> = (source: Source, signal: AbortSignal) => Promise<void>

/**
 * The resources of a poster that take time to load: models, tiles, fonts. A "change" event tells when one starts to
 * load, is ready or turns out to be missing.
 */
export class Resources extends EventTarget {
  readonly #all: Pick<Resource<unknown>, 'name' | 'state' | 'isShown' | 'retry' | 'stop'>[] = []

  /** Registers a resource. The page and the log show its `name`. */
  add<Source>(name: string, load: Load<Source>): Resource<Source> {
    const resource = new Resource(name, load, () => this.dispatchEvent(new Event('change')))
    this.#all.push(resource)
    return resource
  }

  /** Names of the resources that are being loaded. */
  get loading(): string[] {
    return this.#namesOf('loading')
  }

  /** Names of the resources that could not be read, or only in part. */
  get missing(): string[] {
    return this.#namesOf('missing')
  }

  /** Loads missing resources again. */
  retry(): void {
    for (const resource of this.#all) resource.retry()
  }

  /** Resolves when no resource is being loaded any more. */
  async whenLoaded(): Promise<void> {
    while (this.loading.length) await new Promise((resolve) => this.addEventListener('change', resolve, { once: true }))
  }

  dispose(): void {
    for (const resource of this.#all) resource.stop()
  }

  #namesOf(state: Resource<unknown>['state']): string[] {
    return this.#all.filter((resource) => resource.isShown && resource.state === state).map(({ name }) => name)
  }
}

/** One resource of a poster, such as the model of its tree. */
export class Resource<Source> {
  /** A resource that was never requested counts as ready. */
  state: 'ready' | 'loading' | 'missing' = 'ready'
  isShown = false
  #source: Source | undefined
  #aborter = new AbortController()

  constructor(
    readonly name: string,
    readonly load: Load<Source>,
    readonly changed: () => void,
  ) {}

  /**
   * Says what the poster needs now, such as the path of a model, and loads it if that has changed. False when it needs
   * nothing.
   */
  request(source: Source | false): void {
    const wasShown = this.isShown
    this.isShown = source !== false
    if (source !== false && (source !== this.#source || (!wasShown && this.state === 'missing')))
      void this.#fetch(source)
    else if (this.isShown !== wasShown) this.changed()
  }

  retry(): void {
    if (this.isShown && this.state === 'missing') void this.#fetch(this.#source as Source)
  }

  stop(): void {
    this.#aborter.abort()
  }

  /** Loads a source, and cancels the one that is still being loaded. */
  async #fetch(source: Source): Promise<void> {
    this.stop()
    this.#aborter = new AbortController()
    const { signal } = this.#aborter
    this.#source = source
    this.state = 'loading'
    this.changed()
    const state = await this.load(source, signal).then(
      () => 'ready' as const,
      (error) => {
        if (!signal.aborted) console.warn(`Failed to load ${this.name}:`, error)
        return 'missing' as const
      },
    )
    if (signal.aborted) return
    this.state = state
    this.changed()
  }
}
