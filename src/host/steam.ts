/** What the desktop shell offers when the game runs under Steam. Ids are decimal texts: they exceed a double. */
export type SteamBridge = SteamLobbies & Partial<SteamInput>

type Answer<Result = unknown> = Promise<{ success?: boolean; error?: string } & Partial<Result>>

export interface SteamLobbies {
  getSteamId(): Answer<{ steamId: string }>

  /** Type 2 is a public lobby. */
  createLobby(options: { lobbyType: 2; maxMembers: number }): Answer<{ lobbyId: string }>
  joinLobby(lobby: { lobbyId: string }): Answer
  leaveLobby(lobby: { lobbyId: string }): Promise<unknown>
  lobbySetData(entry: { lobbyId: string; key: string; value: string }): Promise<unknown>
  lobbyGetData(entry: { lobbyId: string; key: string }): Answer<{ value: string }>
  /** Who has been in the lobby longest: ownership passes on when the owner leaves. */
  lobbyGetOwner(lobby: { lobbyId: string }): Answer<{ ownerId: string }>

  /** Returns what `offLobbyChatUpdate` wants back. `state` is a sum of flags, or the name of one. */
  onLobbyChatUpdate(listener: (change: { changedId: string; state: number | string }) => void): unknown
  offLobbyChatUpdate?(subscription: unknown): void

  /** `sendType` 0 may lose the packet, 2 never does. */
  sendP2P(packet: { steamId: string; data: object; sendType: 0 | 2 }): Promise<unknown>
  acceptP2P(peer: { steamId: string }): Promise<unknown>
  /** Everything that has come since the last call. */
  drainP2P(): Answer<{ packets: { steamId: string; data: unknown }[] }>
}

export interface SteamInput {
  /** Returns what `offInputState` wants back, or nothing: then it is the listener. */
  onInputState(listener: (record: SteamInputRecord) => void): unknown
  offInputState(subscription: unknown): void
  inputSetActionSet(name: SteamActionSet): Promise<unknown>
  /** "ps5", "switch", "xbox", "deck"… */
  inputControllerType(): Promise<{ type?: string }>
  /** Motors from 0 to 65535, duration in milliseconds. */
  inputVibrate(left: number, right: number, duration: number): Promise<{ success?: boolean }>
}

/** A stick of Steam Input. y grows away from the player, against the browser's convention. */
export interface SteamStick {
  x: number
  y: number
}

/** What Steam Input pushes in flight. Missing numbers read as 0, missing booleans as false. */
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
