import { phoneBridge } from '@/host/phoneBridge'

let wanted = false
let lock: WakeLockSentinel | undefined
let settled = Promise.resolve()

/** Requests or releases the wake lock as wanted. Calls run one by one: a release also ends a pending request. */
function settle(): Promise<void> {
  settled = settled.then(async () => {
    try {
      const phone = phoneBridge()
      if (phone) await (wanted ? phone.keepAwake() : phone.allowSleep())
      else if (!wanted) await lock?.release()
      else if (!lock || lock.released) lock = await navigator.wakeLock?.request('screen')
    } catch {
      // Without a lock the screen may go dark.
    }
  })
  return settled
}

/** Keeps the screen on until `releaseKeepAwake`. */
export function requestKeepAwake(): Promise<void> {
  wanted = true
  return settle()
}

export function releaseKeepAwake(): Promise<void> {
  wanted = false
  return settle()
}

/** Requests a lost lock again. Call it when the page is visible again: browsers release the lock of hidden pages. */
export const refreshKeepAwake = async (): Promise<void> => (wanted ? settle() : undefined)
