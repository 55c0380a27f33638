import { desktopShell } from '@/host/desktopShell'
import type { SteamActionSet, SteamGameplayRecord, SteamInputRecord, SteamMenuRecord } from '@/host/steam'

/** The controller as Steam Input reports it. The whole page has one instance, which flight and menus read. */
export class SteamInputState {
  static #instance: SteamInputState | null = null

  #current: SteamInputRecord | null = null
  #subscription: unknown = null
  #started = false

  static getInstance(): SteamInputState {
    SteamInputState.#instance ??= new SteamInputState()
    return SteamInputState.#instance
  }

  static destroyInstance(): void {
    SteamInputState.#instance?.stop()
    SteamInputState.#instance = null
  }

  start(): void {
    const steam = desktopShell()?.steam
    if (this.#started || !steam?.onInputState) return
    const listener = (record: SteamInputRecord) => {
      this.#current = record
    }
    this.#subscription = steam.onInputState(listener) ?? listener
    this.#started = true
  }

  stop(): void {
    if (!this.#started) return
    desktopShell()?.steam?.offInputState?.(this.#subscription)
    this.#subscription = this.#current = null
    this.#started = false
  }

  isActive(): boolean {
    return this.#current?.connected === true
  }

  getCurrentState(): SteamInputRecord | null {
    return this.#current
  }

  getGameplayState(): SteamGameplayRecord | null {
    return this.#current?.actionSet === 'Gameplay' ? this.#current : null
  }

  getMenuState(): SteamMenuRecord | null {
    return this.#current?.actionSet === 'Menu' ? this.#current : null
  }

  /** Tells Steam which set of actions the controller triggers. Errors are only logged, as no caller waits. */
  async setActionSet(name: SteamActionSet): Promise<void> {
    try {
      await desktopShell()?.steam?.inputSetActionSet?.(name)
    } catch (error) {
      console.warn(`[SteamInputState] Could not choose the action set ${name}:`, error)
    }
  }
}
