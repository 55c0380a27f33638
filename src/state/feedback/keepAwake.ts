import { phoneBridge } from '@/host/phoneBridge'

let wanted = false
let lock: WakeLockSentinel | undefined
let settled = Promise.resolve()

/** One after the other, so that a release also gives back a lock that is still being granted. */
function settle(): Promise<void> {
  settled = settled.then(async () => {
    try {
      const phone = phoneBridge()
      if (phone) await (wanted ? phone.keepAwake() : phone.allowSleep())
      else if (!wanted) await lock?.release()
      else if (!lock || lock.released) lock = await navigator.wakeLock?.request('screen')
    } catch {
      // The screen may go dark then.
    }
  })
  return settled
}

/** While a game is on. */
export function requestKeepAwake(): Promise<void> {
  wanted = true
  return settle()
}

export function releaseKeepAwake(): Promise<void> {
  wanted = false
  return settle()
}

/** The browser takes the lock away when the page is hidden: call this when it is seen again. */
export const refreshKeepAwake = async (): Promise<void> => (wanted ? settle() : undefined)
