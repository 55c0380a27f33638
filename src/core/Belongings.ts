/** Collects what an object has to dispose of at its end, and disposes of it in reverse order. Can be used again then. */
export class Belongings {
  readonly #undo: (() => void)[] = []
  #listening: AbortController | undefined

  /** Returns `thing`, which `dispose` will dispose of: `const sky = disposables.keep(new SphereGeometry())`. */
  keep<T extends { dispose(): void }>(thing: T): T {
    this.onDispose(() => thing.dispose())
    return thing
  }

  /** Adds a function that `dispose` calls: `disposables.onDispose(gameEvents.on('pigeonHit', score))`. */
  onDispose(undo: () => void): void {
    this.#undo.push(undo)
  }

  /** Signal that `dispose` aborts, for listeners: `addEventListener('blur', pause, { signal: disposables.signal })`. */
  get signal(): AbortSignal {
    if (!this.#listening) {
      const listening = new AbortController()
      this.#listening = listening
      this.onDispose(() => {
        this.#listening = undefined
        listening.abort()
      })
    }
    return this.#listening.signal
  }

  dispose(): void {
    for (let undo = this.#undo.pop(); undo; undo = this.#undo.pop()) {
      try {
        undo()
      } catch (error) {
        console.warn('[dispose]', error) // one failure must not keep the rest alive
      }
    }
  }
}
