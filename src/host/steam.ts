/** Functions that the desktop app offers under Steam. Ids are decimal strings, since they are too large for numbers. */
export type SteamBridge = SteamLobbies & Partial<SteamInput>

type Answer<Result = unknown> = Promise<{ success?: boolean; error?: string } & Partial<Result>>

export interface SteamLobbies {
  getSteamId(): Answer<{ steamId: string }>

  /** Creates a lobby. Type 2 is a public one. */
  createLobby(options: { lobbyType: 2; maxMembers: number }): Answer<{ lobbyId: string }>
  joinLobby(lobby: { lobbyId: string }): Answer
  leaveLobby(lobby: { lobbyId: string }): Promise<unknown>
  lobbySetData(entry: { lobbyId: string; key: string; value: string }): Promise<unknown>
  lobbyGetData(entry: { lobbyId: string; key: string }): Answer<{ value: string }>
  /** Returns the lobby's owner, who is the player that has been in it longest. */
  lobbyGetOwner(lobby: { lobbyId: string }): Answer<{ ownerId: string }>

  /**
   * Calls `listener` when a player enters or leaves a lobby; `state` is a sum of flags, or the name of one. Returns the
   * subscription for `offLobbyChatUpdate`.
   */
  onLobbyChatUpdate(listener: (change: { changedId: string; state: number | string }) => void): unknown
  offLobbyChatUpdate?(subscription: unknown): void

  /** Sends a packet to another player. With `sendType` 0 it may get lost, with 2 it never does. */
  sendP2P(packet: { steamId: string; data: object; sendType: 0 | 2 }): Promise<unknown>
  acceptP2P(peer: { steamId: string }): Promise<unknown>
  /** Returns all packets that have arrived since the last call. */
  drainP2P(): Answer<{ packets: { steamId: string; data: unknown }[] }>
}

export interface SteamInput {
  /** Returns the subscription for `offInputState`. If it returns nothing, `offInputState` takes the listener itself. */
  onInputState(listener: (record: SteamInputRecord) => void): unknown
  offInputState(subscription: unknown): void
  inputSetActionSet(name: SteamActionSet): Promise<unknown>
  /** Returns the kind of controller in use: "ps5", "switch", "xbox", "deck"… */
  inputControllerType(): Promise<{ type?: string }>
  /** Vibrates the controller. Each motor has a strength from 0 to 65535; the duration is in milliseconds. */
  inputVibrate(left: number, right: number, duration: number): Promise<{ success?: boolean }>
}

/** Position of a stick. y is positive when it points away from the player, unlike in the browser's Gamepad API. */
export interface SteamStick {
  x: number
  y: number
}

/** Input of a controller during flight. Missing numbers count as 0, missing booleans as false. */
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
