import type { PackFile } from './manifest'
import { type PackDownload, takeTurns } from './PackDownload'

const SMALL_FILE_BYTES = 64 * 2 ** 10
const SMALL_FILES_AT_ONCE = 4

/** Downloads large files one by one, and small ones beside them. If one fails, starts no more and throws. */
export async function downloadIos(download: PackDownload, due: readonly PackFile[]): Promise<void> {
  const { cancelled } = download.order
  let failed: PackFile | undefined

  async function take(file: PackFile): Promise<boolean> {
    if (failed || cancelled.aborted) return false
    if (await download.fetchFile(file)) {
      download.add(file)
      return true
    }
    failed ??= file
    return false
  }

  const isSmall = ({ size }: PackFile) => size < SMALL_FILE_BYTES
  await Promise.all([
    takeTurns(
      due.filter((file) => !isSmall(file)),
      1,
      take,
    ),
    takeTurns(due.filter(isSmall), SMALL_FILES_AT_ONCE, take),
  ])
  if (failed && !cancelled.aborted) throw new Error(`Failed to download ${failed.path} after 3 attempts`)
}
