import { desktopShell } from '@/host/desktopShell'

declare global {
  interface ImportMetaEnv {
    readonly VITE_STUDIO_PAGE?: string
    readonly VITE_CHAT_INVITATION?: string
    readonly VITE_SOUND_DESIGNER_PAGE?: string
  }
}

/** Addresses of pages outside the game, by name. A build may lack some. */
const addresses: Readonly<Record<string, string | undefined>> = {
  fennock: import.meta.env.VITE_STUDIO_PAGE,
  discord: import.meta.env.VITE_CHAT_INVITATION,
  kestoval: import.meta.env.VITE_SOUND_DESIGNER_PAGE,
}

/**
 * Returns a function that opens the page of this name in the player's own browser, or undefined if it has no address.
 */
export function linkTo(name: string): (() => void) | undefined {
  const address = addresses[name]
  if (!address) return undefined
  return () => {
    const shell = desktopShell()
    if (shell?.openExternalLink) shell.openExternalLink(address)
    else open(address, '_blank', 'noopener,noreferrer')
  }
}
