import type { SteamBridge, SteamLobbies } from '@/host/steam'

type Listener = Parameters<SteamLobbies['onLobbyChatUpdate']>[0]

interface Member {
  listener?: Listener
  packets: { steamId: string; data: unknown }[]
}

/** Stands in for Steam's lobbies and messages, with all players in one process. */
export function openSteam(firstLobby = 109775240917155841n) {
  const members = new Map<string, Member>()
  /** Members and data of each lobby, by its id. The first member is the owner. */
  const lobbies = new Map<string, { inside: string[]; data: Map<string, string> }>()
  const sent: string[] = []
  let next = firstLobby

  const tell = (lobbyId: string, changedId: string, state: number) => {
    for (const steamId of lobbies.get(lobbyId)?.inside ?? []) members.get(steamId)?.listener?.({ changedId, state })
  }

  /** Returns the Steam bridge of one player. */
  function signIn(steamId: string): SteamBridge {
    const member: Member = { packets: [] }
    members.set(steamId, member)
    return {
      getSteamId: async () => ({ success: true, steamId }),
      async createLobby() {
        const lobbyId = String(next++)
        lobbies.set(lobbyId, { inside: [steamId], data: new Map() })
        return { success: true, lobbyId }
      },
      async joinLobby({ lobbyId }) {
        const lobby = lobbies.get(lobbyId)
        if (!lobby) return { success: false, error: 'No such lobby' }
        lobby.inside.push(steamId)
        tell(lobbyId, steamId, 1)
        return { success: true }
      },
      async leaveLobby({ lobbyId }) {
        const lobby = lobbies.get(lobbyId)
        if (lobby) lobby.inside = lobby.inside.filter((id) => id !== steamId)
        tell(lobbyId, steamId, 2)
      },
      lobbySetData: async ({ lobbyId, key, value }) => lobbies.get(lobbyId)?.data.set(key, value),
      lobbyGetData: async ({ lobbyId, key }) => ({ success: true, value: lobbies.get(lobbyId)?.data.get(key) }),
      lobbyGetOwner: async ({ lobbyId }) => ({ success: true, ownerId: lobbies.get(lobbyId)?.inside[0] }),
      onLobbyChatUpdate(listener) {
        member.listener = listener
      },
      async sendP2P({ steamId: to, data, sendType }) {
        sent.push(`${(data as { type: string }).type} ${sendType}`)
        members.get(to)?.packets.push({ steamId, data: structuredClone(data) })
      },
      acceptP2P: async () => {},
      drainP2P: async () => ({ success: true, packets: member.packets.splice(0) }),
    }
  }
  return { signIn, sent }
}
