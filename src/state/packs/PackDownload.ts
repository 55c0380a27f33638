import type { CityId } from '@/core/cities/types'
import type { PhoneFiles } from '@/host/phoneBridge'
import type { PackFile } from './manifest'
import type { PackFolder } from './PackFolder'

const ATTEMPTS = 3
const CONNECT_TIMEOUT_MS = 15_000
const READ_TIMEOUT_MS = 60_000
const PROGRESS_COMMIT_MS = 250

export interface PackOrder {
  city: CityId
  folder: PackFolder
  files: PhoneFiles
  totalBytes: number
  /** What is there already. */
  doneBytes: number
  /** Aborted when the player cancels. What has come stays. */
  cancelled: AbortSignal
  addressOf(file: PackFile): string
  /** Hears of the share that is there, 0 to 1. */
  onProgress(share: number): void
}

/** The files of a city on their way to the phone. */
export class PackDownload {
  #doneBytes: number
  /** Of files that are there only in part. */
  inFlightBytes = 0
  #lastCommitAt = Number.NEGATIVE_INFINITY

  constructor(readonly order: PackOrder) {
    this.#doneBytes = order.doneBytes
  }

  /** The file has come. */
  add({ size }: PackFile, isUrgent = false): void {
    this.#doneBytes += size
    this.report(isUrgent)
  }

  report(isUrgent = false): void {
    const now = performance.now()
    if (!isUrgent && now - this.#lastCommitAt < PROGRESS_COMMIT_MS) return
    this.#lastCommitAt = now
    this.order.onProgress(Math.min(1, (this.#doneBytes + this.inFlightBytes) / this.order.totalBytes))
  }

  /** Tries three times. False when the file did not come whole, or the player has cancelled. */
  async fetchFile(file: PackFile): Promise<boolean> {
    const { files, folder, cancelled, addressOf } = this.order
    const from = { url: addressOf(file), connectTimeout: CONNECT_TIMEOUT_MS, readTimeout: READ_TIMEOUT_MS }
    for (let attempt = 1; attempt <= ATTEMPTS && !cancelled.aborted; attempt++) {
      try {
        await files.download(from, folder.pathOf(file.path))
        await this.#checkSize(file)
        return true
      } catch (error) {
        console.warn(`Download attempt ${attempt} failed for ${file.path}:`, error)
      }
    }
    return false
  }

  async #checkSize({ path, size }: PackFile): Promise<void> {
    const { files, folder } = this.order
    const actual = await folder.sizeOf(path)
    if (actual === size) return
    await files.deleteFile(folder.pathOf(path)).catch(() => {})
    throw new Error(`Size mismatch (expected ${size}, got ${actual})`)
  }
}

/**
 * So many at a time take the next file, each until it has had enough. The files come largest first; the largest and the
 * smallest that are left are taken in turn. A small file takes long for its bytes: so what has come grows evenly.
 */
export async function takeTurns(
  files: readonly PackFile[],
  hands: number,
  take: (file: PackFile) => Promise<boolean>,
): Promise<void> {
  const left = [...files]
  let isLargeNext = false
  const next = () => {
    isLargeNext = !isLargeNext
    return isLargeNext ? left.shift() : left.pop()
  }
  const work = async () => {
    for (let file = next(); file && (await take(file)); ) file = next()
  }
  await Promise.all(Array.from({ length: hands }, work))
}
