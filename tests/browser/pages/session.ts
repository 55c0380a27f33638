import { Peer } from 'peerjs'
import { WebRtcNetworkManager } from '@/net/peers/WebRtcNetworkManager'

declare global {
  interface Window {
    player: Awaited<ReturnType<typeof startSession>>
    /** Whether timers run only once a second, as in a window in the background. */
    isInBackground?: boolean
  }
}

/** How long another player counts as flying after a move, in ms. */
const RECENTLY = 2000

/**
 * Starts the session of a player without a game: the player flies in circles, and `events` records what the session
 * reports.
 */
export async function startSession(server: string) {
  // Chromium tells WebRTC the addresses of this machine only if the page may use a microphone.
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true })
  for (const track of microphone.getTracks()) track.stop() // Chromium opens only sixteen at a time
  const session = new WebRtcNetworkManager(server, [])
  const events: string[] = []
  const heard = new Map<string, number>()
  session.onHostMigrating = () => events.push('reconnecting')
  session.onHostMigrated = () => events.push('goes on')
  session.onDisconnected = (reason) => events.push(reason)
  session.onError = ({ message }) => events.push(message)
  session.onPlayerMoved = ({ playerId }) => heard.set(playerId, performance.now())
  let angle = 0
  setInterval(() => {
    angle += 0.03
    session.sendPosition(100 * Math.cos(angle), 100, 100 * Math.sin(angle), -angle)
  }, 50)
  return {
    session,
    events,
    /** How many connections `connectWithoutJoining` has opened, or `poseAsHost` has accepted. */
    connectionCount: 0,
    /** Counts the other players that have moved recently. */
    countFlying: () =>
      [...session.remotePlayers.keys()].filter((id) => performance.now() - (heard.get(id) ?? -RECENTLY) < RECENTLY)
        .length,
    flood: (code: string) => flood(server, code),
    poseAsHost: (code: string) => poseAsHost(server, code),
    connectWithoutJoining: (code: string) => connectWithoutJoining(server, code),
  }
}

/** Registers a stranger, who is no player, under this id. Tries again until the id is free. */
async function register(server: string, name: string): Promise<Peer> {
  const { hostname, port } = new URL(server)
  const peer = new Peer(name, { host: hostname, port: Number(port), path: '/peer', secure: false, config: {} })
  const isRegistered = await new Promise<boolean>((resolve) => {
    peer.on('open', () => resolve(true)).on('error', () => resolve(false))
  })
  return isRegistered ? peer : register(server, name)
}

const connect = (peer: Peer, code: string) =>
  new Promise<ReturnType<Peer['connect']>>((resolve) => {
    const connection = peer.connect(code, { reliable: true, serialization: 'raw' })
    connection.on('open', () => resolve(connection))
  })

/** Poses as the host of a room: welcomes everybody who connects, and sends a list of a hundred players. */
async function poseAsHost(server: string, code: string): Promise<void> {
  const position = { x: 0, y: 100, z: 0 }
  const settings = { hostPlayerId: 'false', gameKey: 'FALSE', originalRoomId: code, migrationCount: 0, windSeed: 1 }
  const players = Array.from({ length: 100 }, (_, id) => ({ type: 'playerJoined', playerId: `false-${id}`, position }))
  const welcome = [...players, { type: 'hostSettings', city: 'paris', gameMode: 'soulmate', ...settings }]
  const peer = await register(server, code)
  peer.on('connection', (connection) => {
    window.player.connectionCount++
    connection.on('data', (data) => data && connection.send(`.${JSON.stringify(welcome)}`))
  })
}

/** Opens sixteen connections to a host, and never joins its game. Resolves when the host has closed all of them. */
async function connectWithoutJoining(server: string, code: string): Promise<void> {
  const peer = await register(server, 'SHY222')
  const connections = await Promise.all(Array.from({ length: 16 }, () => connect(peer, code)))
  window.player.connectionCount = connections.length
  const heartbeat = setInterval(() => {
    for (const connection of connections) if (connection.open) connection.send('')
  }, 1000)
  await Promise.all(
    connections.map((connection) => new Promise((resolve) => connection.on('close', () => resolve(null)))),
  )
  clearInterval(heartbeat)
  // Makes the host's PeerJS report an error about this peer, which the player there must not see.
  peer.socket.send(signal(code, 'OFFER', { sdp: { type: 'offer', sdp: 'x' } }))
}

/** A signal as PeerJS sends it, with `content` that it would not send. */
const signal = (dst: string, type: string, content: object) => {
  const connection = { type: 'data', connectionId: 'odd', label: 'odd', reliable: true, serialization: 'raw' }
  return { type, dst, payload: { ...connection, ...content } }
}

/**
 * Sends a host 6 MB about an unknown connection, and then 100,000 messages that no player would send. Connects again
 * whenever the host closes the connection.
 */
async function flood(server: string, code: string): Promise<void> {
  const peer = await register(server, 'LOUD22')
  for (let i = 0; i < 900; i++) {
    peer.socket.send(signal(code, 'CANDIDATE', { candidate: { candidate: 'x'.repeat(7000) } }))
    // The server cuts off who sends more than 400 a second. On a busy machine, those of several seconds arrive at once.
    if (i % 100 === 99) await new Promise((resolve) => setTimeout(resolve, 1000))
  }
  const types = [
    'join',
    'leave',
    'playerMove',
    'pigeonHit',
    'landmarkDiscovered',
    'gameStart',
    'hostSettings',
    '__proto__',
  ]
  const position = { x: 550, y: 100, z: 550 }
  const malformed = ['.{{{', '.[null,7]', `+${'x'.repeat(15_000)}`, 'x', '.{"type":"join"}']
  let connection = await connect(peer, code)
  for (let i = 0; i < 100_000; i++) {
    if (!connection.open) connection = await connect(peer, code)
    const record = {
      type: types[i % types.length],
      playerId: 'loud',
      hitId: `loud:${i}`,
      gridKey: '5,5',
      name: `${i}`,
      position,
    }
    connection.send(
      i % 100
        ? `.${JSON.stringify([{ ...record, ...position, rotation: 0, seq: i }])}`
        : malformed[(i / 100) % malformed.length],
    )
    if (i % 500 === 0) await new Promise((resolve) => setTimeout(resolve))
  }
}
