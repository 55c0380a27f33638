import { Worker } from 'node:worker_threads'

interface Job {
  module: string
  path: string
  resolve(bytes: Uint8Array | null): void
  reject(error: Error): void
}

interface PoolWorker {
  thread: Worker
  job?: Job
}

/** Worker threads that make files. They start when there is work. */
export class WorkerPool {
  readonly #jobs: Job[] = []
  readonly #workers = new Set<PoolWorker>()

  constructor(readonly size: number) {}

  /** Makes a file in one of the threads. `module`: address of the builder's module in plain JavaScript. */
  make(module: string, path: string): Promise<Uint8Array | null> {
    return new Promise((resolve, reject) => {
      this.#jobs.push({ module, path, resolve, reject })
      const idle = [...this.#workers].find((worker) => !worker.job)
      if (idle) this.#next(idle)
      else if (this.#workers.size < this.size) this.#start()
    })
  }

  /** Ends all threads. Files that weren't made in time resolve to null. */
  async close(): Promise<void> {
    const workers = [...this.#workers]
    for (const job of [...this.#jobs.splice(0), ...workers.map(({ job }) => job)]) job?.resolve(null)
    for (const worker of workers) worker.job = undefined
    await Promise.all(workers.map(({ thread }) => thread.terminate()))
  }

  #start(): void {
    const thread = new Worker(new URL('./worker.mjs', import.meta.url))
    const worker: PoolWorker = { thread }
    let end = ''
    this.#workers.add(worker)
    thread.on('message', ({ bytes, error }: { bytes: Uint8Array | null; error?: string }) => {
      const { job } = worker
      worker.job = undefined
      if (error) job?.reject(failure(job, error))
      else job?.resolve(bytes)
      this.#next(worker)
    })
    thread.on('error', (error) => {
      end = `: ${(error as Error).stack ?? error}`
    })
    // The job that ended a worker isn't retried. The others wait for a new worker.
    thread.on('exit', (code) => {
      this.#workers.delete(worker)
      worker.job?.reject(failure(worker.job, `its worker ended with code ${code}${end}`))
      if (this.#jobs.length) this.#start()
    })
    this.#next(worker)
  }

  /** Gives a worker its next job. Idle workers don't keep the process alive. */
  #next(worker: PoolWorker): void {
    worker.job = this.#jobs.shift()
    if (worker.job) {
      const { module, path } = worker.job
      worker.thread.ref()
      worker.thread.postMessage({ module, path })
    } else worker.thread.unref()
  }
}

const failure = ({ path }: Job, reason: string) => new Error(`assets: ${path} can't be made: ${reason}`)
