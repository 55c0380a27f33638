/** A stick of Steam Input. y grows away from the player, against the browser's convention. */
export interface SteamStick {
  x: number
  y: number
}

/** What the desktop shell pushes for the "Gameplay" set. Missing numbers read as 0, missing booleans as false. */
export interface SteamGameplayRecord {
  connected: boolean
  actionSet: 'Gameplay'
  move?: SteamStick
  look?: SteamStick
  altitude?: { y: number }
  rightTrigger?: number
  brake?: number
  coo?: boolean
  pause?: boolean
  land?: boolean
  climb?: boolean
  descend?: boolean
  turnLeft?: boolean
  turnRight?: boolean
}

export interface SteamMenuRecord {
  connected: boolean
  actionSet: 'Menu'
  stick?: SteamStick
  look?: SteamStick
  select?: boolean
  back?: boolean
  up?: boolean
  down?: boolean
  left?: boolean
  right?: boolean
}

export type SteamInputRecord = SteamGameplayRecord | SteamMenuRecord
export type SteamActionSet = SteamInputRecord['actionSet']

type Listener = (record: SteamInputRecord) => void

/** The calls of the desktop shell that serve controllers. Each may be missing. */
export interface SteamInputBridge {
  /** Returns what `offInputState` wants back, or nothing: then it is the listener. */
  onInputState?: (listener: Listener) => unknown
  offInputState?: (subscription: unknown) => void
  inputSetActionSet?: (name: SteamActionSet) => Promise<unknown>
  inputAvailable?: () => Promise<{ available?: boolean }>
  inputControllerType?: () => Promise<{ type?: string }>
}

/** The controller as Steam Input sees it: one for the whole page, read by the flight input and by every menu. */
export class SteamInputState {
  static #instance: SteamInputState | null = null
  /** Where the shell is found; nothing outside a Steam build. */
  static bridge: () => SteamInputBridge | undefined = () => undefined

  #current: SteamInputRecord | null = null
  #previous: SteamInputRecord | null = null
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
    const bridge = SteamInputState.bridge()
    if (this.#started || !bridge?.onInputState) return
    const listener: Listener = (record) => {
      this.#previous = this.#current
      this.#current = record
    }
    this.#subscription = bridge.onInputState(listener) ?? listener
    this.#started = true
  }

  stop(): void {
    if (!this.#started) return
    SteamInputState.bridge()?.offInputState?.(this.#subscription)
    this.#subscription = this.#current = this.#previous = null
    this.#started = false
  }

  isActive(): boolean {
    return this.#current?.connected === true
  }

  getCurrentState(): SteamInputRecord | null {
    return this.#current
  }

  getPreviousState(): SteamInputRecord | null {
    return this.#previous
  }

  getGameplayState(): SteamGameplayRecord | null {
    return this.#current?.actionSet === 'Gameplay' ? this.#current : null
  }

  getMenuState(): SteamMenuRecord | null {
    return this.#current?.actionSet === 'Menu' ? this.#current : null
  }

  /** Nobody waits for the answer, so a refusal ends here. */
  async setActionSet(name: SteamActionSet): Promise<void> {
    try {
      await SteamInputState.bridge()?.inputSetActionSet?.(name)
    } catch (error) {
      console.warn(`[SteamInputState] Could not choose the action set ${name}:`, error)
    }
  }

  async checkAvailable(): Promise<boolean> {
    try {
      const answer = await SteamInputState.bridge()?.inputAvailable?.()
      return answer?.available === true
    } catch {
      return false
    }
  }
}
