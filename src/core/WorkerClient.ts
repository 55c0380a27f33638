/**
 * Sends tasks to a worker, which answers each with a message of the same `id`. A worker that fails is not used any
 * longer: all answers are null then, and the caller has to do the work itself.
 */
export class WorkerClient<Task extends object, Answer extends { id: number }> {
  readonly #pending = new Map<number, (answer: Answer | null) => void>()
  #nextId = 0
  /** Whether the worker has failed or was disposed of. */
  isStopped = false

  constructor(private readonly worker: Worker) {
    worker.onmessage = ({ data }: MessageEvent<Answer>) => {
      this.#pending.get(data.id)?.(data)
      this.#pending.delete(data.id)
    }
    const fail = (reason: string) => {
      console.warn('[WorkerClient] A worker failed. The page does its work from now on:', reason)
      this.dispose()
    }
    worker.onerror = ({ message }) => fail(message || 'It did not start.')
    worker.onmessageerror = () => fail('Its answer could not be read.')
  }

  run(task: Task, transfer: Transferable[] = []): Promise<Answer | null> {
    if (this.isStopped) return Promise.resolve(null)
    const id = this.#nextId++
    this.worker.postMessage({ id, ...task }, transfer)
    return new Promise((resolve) => this.#pending.set(id, resolve))
  }

  dispose(): void {
    this.isStopped = true
    this.worker.terminate()
    for (const settle of this.#pending.values()) settle(null)
    this.#pending.clear()
  }
}
