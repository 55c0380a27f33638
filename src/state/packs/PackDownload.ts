import type { CityId } from '@/core/cities/types'
import type { PhoneFiles } from '@/host/phoneBridge'
import { getCitySize, type PackFile } from './manifest'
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
  /** Bytes that were downloaded before. */
  doneBytes: number
  /** Aborted when the player cancels. Downloaded files stay. */
  cancelled: AbortSignal
  addressOf(file: PackFile): string
  /** Called with the downloaded share, 0 to 1. */
  onProgress(share: number): void
}

/** Download of a city's files to a phone, with its progress. */
export class PackDownload {
  #doneBytes: number
  /** Downloaded bytes of files that aren't complete yet. */
  inFlightBytes = 0
  #lastCommitAt = Number.NEGATIVE_INFINITY

  constructor(readonly order: PackOrder) {
    this.#doneBytes = order.doneBytes
  }

  /** Call when a file is complete. */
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

  /** Downloads a file, with up to three attempts. False if all have failed or the player has cancelled. */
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
 * Lets a number of workers take files until none are left; a worker stops when `take` returns false. `files` is sorted
 * by size, the largest first. They are taken from both ends, so that at any time about the same share of the files and
 * of their bytes has been taken. The progress then grows evenly: small files take long for their bytes.
 */
export async function takeTurns(
  files: readonly PackFile[],
  workers: number,
  take: (file: PackFile) => Promise<boolean>,
): Promise<void> {
  const left = [...files]
  const bytes = getCitySize({ files })
  let takenBytes = 0
  const next = () => {
    const takenFiles = files.length - left.length
    const file = takenBytes / bytes > takenFiles / files.length ? left.pop() : left.shift()
    takenBytes += file?.size ?? 0
    return file
  }
  const work = async () => {
    for (let file = next(); file && (await take(file)); ) file = next()
  }
  await Promise.all(Array.from({ length: workers }, work))
}
