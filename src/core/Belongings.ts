/** What an object must give back, undone last in, first out. Disposing twice does nothing more. */
export class Belongings {
  readonly #undo: (() => void)[] = []
  #listening: AbortController | undefined

  /** const sky = mine.keep(new SphereGeometry()) */
  keep<T extends { dispose(): void }>(thing: T): T {
    this.onDispose(() => thing.dispose())
    return thing
  }

  /** mine.onDispose(gameEvents.on('pigeonHit', score)) */
  onDispose(undo: () => void): void {
    this.#undo.push(undo)
  }

  /** window.addEventListener('blur', pause, { signal: mine.signal }) */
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
