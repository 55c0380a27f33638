/** Reads or makes something. After each `await` it looks at the signal: it may not be wanted any more. */
type Bring<Wish> = (wish: Wish, signal: AbortSignal) => Promise<void>

/**
 * What a poster shows and takes time to come: models, tiles, fonts. "change" is announced whenever something sets off,
 * arrives or turns out to be missing.
 */
export class Arrivals extends EventTarget {
  readonly #all: Pick<Arrival<unknown>, 'name' | 'state' | 'isShown' | 'tryAgain' | 'stop'>[] = []

  /** `name` is for the page and the log. */
  expect<Wish>(name: string, bring: Bring<Wish>): Arrival<Wish> {
    const arrival = new Arrival(name, bring, () => this.dispatchEvent(new Event('change')))
    this.#all.push(arrival)
    return arrival
  }

  /** Names of what is on its way. */
  get coming(): string[] {
    return this.#namesOf('coming')
  }

  /** Names of what could not be read, or only in part. */
  get missing(): string[] {
    return this.#namesOf('missing')
  }

  /** Asks once more for what is missing. */
  tryAgain(): void {
    for (const arrival of this.#all) arrival.tryAgain()
  }

  /** Resolves when nothing is on its way any more. */
  async settle(): Promise<void> {
    while (this.coming.length) await new Promise((resolve) => this.addEventListener('change', resolve, { once: true }))
  }

  dispose(): void {
    for (const arrival of this.#all) arrival.stop()
  }

  #namesOf(state: Arrival<unknown>['state']): string[] {
    return this.#all.filter((arrival) => arrival.isShown && arrival.state === state).map(({ name }) => name)
  }
}

/** One thing in a poster, such as its tree. */
export class Arrival<Wish> {
  /** What has no state yet, or never had one, is here. */
  state: 'here' | 'coming' | 'missing' = 'here'
  isShown = false
  #wish: Wish | undefined
  #journey = new AbortController()

  constructor(
    readonly name: string,
    readonly bring: Bring<Wish>,
    readonly changed: () => void,
  ) {}

  /** What the poster shows now: the path of a model, for example. False: it shows nothing of this kind. */
  want(wish: Wish | false): void {
    const wasShown = this.isShown
    this.isShown = wish !== false
    if (wish !== false && (wish !== this.#wish || (!wasShown && this.state === 'missing'))) void this.#fetch(wish)
    else if (this.isShown !== wasShown) this.changed()
  }

  tryAgain(): void {
    if (this.isShown && this.state === 'missing') void this.#fetch(this.#wish as Wish)
  }

  stop(): void {
    this.#journey.abort()
  }

  /** Only the last journey counts. */
  async #fetch(wish: Wish): Promise<void> {
    this.stop()
    this.#journey = new AbortController()
    const { signal } = this.#journey
    this.#wish = wish
    this.state = 'coming'
    this.changed()
    const state = await this.bring(wish, signal).then(
      () => 'here' as const,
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
