import { isLowTierDevice } from '@/core/device/DevicePerformance'
import { clamp } from '@/core/maths'
import type { PhoneDownloader } from '@/host/phoneBridge'
import type { PackFile } from './manifest'
import { type PackDownload, takeTurns } from './PackDownload'

const SMALL_FILE_BYTES = 2 ** 20
const SMALL_FILES_AT_ONCE = 4
const LARGE_FILES_AT_ONCE = 4
const LARGE_FILES_AT_ONCE_LOW_TIER = 2
const STALL_TIMEOUT_MS = 60_000

/** Result of the phone's own downloader for a file. */
type Outcome = 'there' | 'failed' | 'stalled'

interface NativeDownload {
  file: PackFile
  /** Bytes that have arrived, as reported by the phone. */
  reportedBytes: number
  stallTimer?: ReturnType<typeof setTimeout>
  end(outcome: Outcome): void
}

/** Downloads large files with the phone's own downloader, and small ones directly. Throws at the end if any failed. */
export async function downloadAndroid(
  download: PackDownload,
  due: readonly PackFile[],
  downloader: PhoneDownloader,
): Promise<void> {
  const { city, folder, cancelled, addressOf } = download.order
  const pending = new Map<string, NativeDownload>()
  let failedFiles = 0

  function settle(id: string, outcome: Outcome) {
    const native = pending.get(id)
    if (!native) return
    pending.delete(id)
    clearTimeout(native.stallTimer)
    download.inFlightBytes -= native.reportedBytes
    native.end(outcome)
  }

  function stop(id: string, outcome: Outcome) {
    settle(id, outcome)
    void downloader.stop(id).catch(() => {})
  }

  function watchForStall(id: string, native: NativeDownload) {
    clearTimeout(native.stallTimer)
    native.stallTimer = setTimeout(() => {
      console.warn(`Native download stalled for ${native.file.path}; falling back to direct fetch`)
      stop(id, 'stalled')
    }, STALL_TIMEOUT_MS)
  }

  const listener = await downloader.listen({
    progress(id, progress) {
      const native = pending.get(id)
      if (!native) return
      const share = clamp((progress > 1 ? progress / 100 : progress) || 0, 0, 1)
      const bytes = Math.floor(native.file.size * share)
      if (bytes <= native.reportedBytes) return
      download.inFlightBytes += bytes - native.reportedBytes
      native.reportedBytes = bytes
      watchForStall(id, native)
      download.report()
    },
    completed: (id) => settle(id, 'there'),
    failed(id, error) {
      const native = pending.get(id)
      if (native) console.error(`Download failed for ${native.file.path}: ${error}`)
      settle(id, 'failed')
    },
  })

  async function fetchNatively(file: PackFile): Promise<boolean> {
    const id = `${city}::${file.path}`
    const outcome = new Promise<Outcome>((end) => {
      const native: NativeDownload = { file, reportedBytes: 0, end }
      pending.set(id, native)
      watchForStall(id, native)
    })
    try {
      await downloader.start(id, addressOf(file), folder.pathOf(file.path))
      if (cancelled.aborted) stop(id, 'failed') // cancelled while the download was starting
    } catch (error) {
      console.warn(`Failed to start download for ${file.path}:`, error)
      settle(id, 'stalled')
    }
    const end = await outcome
    if (end === 'failed') return false
    return (end === 'there' && (await folder.hasFile(file))) || download.fetchFile(file)
  }

  const takeWith = (fetchFile: (file: PackFile) => Promise<boolean>, isUrgent: boolean) => async (file: PackFile) => {
    if (cancelled.aborted) return false
    if (await fetchFile(file)) download.add(file, isUrgent)
    else failedFiles++
    return true
  }

  const stopAll = () => {
    for (const id of pending.keys()) stop(id, 'failed')
  }
  cancelled.addEventListener('abort', stopAll)
  try {
    const isSmall = ({ size }: PackFile) => size < SMALL_FILE_BYTES
    await Promise.all([
      takeTurns(
        due.filter((file) => !isSmall(file)),
        isLowTierDevice() ? LARGE_FILES_AT_ONCE_LOW_TIER : LARGE_FILES_AT_ONCE,
        takeWith(fetchNatively, true),
      ),
      takeTurns(
        due.filter(isSmall),
        SMALL_FILES_AT_ONCE,
        takeWith((file) => download.fetchFile(file), false),
      ),
    ])
  } finally {
    cancelled.removeEventListener('abort', stopAll)
    await listener.remove()
  }
  if (failedFiles && !cancelled.aborted) throw new Error(`${failedFiles} files failed to download for ${city}`)
}
