import { Peer } from 'peerjs'
import { WebRtcNetworkManager } from '@/net/peers/WebRtcNetworkManager'

declare global {
  interface Window {
    player: Awaited<ReturnType<typeof startSession>>
    /** Timers run once a second, as in a window behind others. */
    isBehind?: boolean
  }
}

const RECENTLY = 2000 // ms

/** A player without a game: it flies in circles, and writes down what it is told. */
export async function startSession(server: string) {
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true }) // else Chromium hides the machine from itself
  for (const track of microphone.getTracks()) track.stop() // it has only sixteen
  const session = new WebRtcNetworkManager(server, [])
  const told: string[] = []
  const heard = new Map<string, number>()
  session.onHostMigrating = () => told.push('reconnecting')
  session.onHostMigrated = () => told.push('goes on')
  session.onDisconnected = (reason) => told.push(reason)
  session.onError = ({ message }) => told.push(message)
  session.onPlayerMoved = ({ playerId }) => heard.set(playerId, performance.now())
  let angle = 0
  setInterval(() => {
    angle += 0.03
    session.sendPosition(100 * Math.cos(angle), 100, 100 * Math.sin(angle), -angle)
  }, 50)
  return {
    session,
    told,
    /** On lines that `callSilently` has opened, or who believed `pose`. */
    callers: 0,
    /** How many others are seen to fly. */
    company: () =>
      [...session.remotePlayers.keys()].filter((id) => performance.now() - (heard.get(id) ?? -RECENTLY) < RECENTLY)
        .length,
    shout: (code: string) => shout(server, code),
    pose: (code: string) => pose(server, code),
    callSilently: (code: string) => callSilently(server, code),
  }
}

/** Somebody who is no player. Registers until the name is free. */
async function enter(server: string, name: string): Promise<Peer> {
  const { hostname, port } = new URL(server)
  const peer = new Peer(name, { host: hostname, port: Number(port), path: '/peer', secure: false, config: {} })
  const isIn = await new Promise<boolean>((resolve) => {
    peer.on('open', () => resolve(true)).on('error', () => resolve(false))
  })
  return isIn ? peer : enter(server, name)
}

const call = (peer: Peer, code: string) =>
  new Promise<ReturnType<Peer['connect']>>((resolve) => {
    const line = peer.connect(code, { reliable: true, serialization: 'raw' })
    line.on('open', () => resolve(line))
  })

/** As the host of a game: whoever comes is welcome, and hears of a hundred players. */
async function pose(server: string, code: string): Promise<void> {
  const position = { x: 0, y: 100, z: 0 }
  const settings = { hostPlayerId: 'false', gameKey: 'FALSE', originalRoomId: code, migrationCount: 0, windSeed: 1 }
  const players = Array.from({ length: 100 }, (_, id) => ({ type: 'playerJoined', playerId: `false-${id}`, position }))
  const welcome = [...players, { type: 'hostSettings', city: 'paris', gameMode: 'soulmate', ...settings }]
  const peer = await enter(server, code)
  peer.on('connection', (line) => {
    window.player.callers++
    line.on('data', (data) => data && line.send(`.${JSON.stringify(welcome)}`))
  })
}

/** Sixteen at once, under a name for the host to read. Resolves when all have been hung up on. */
async function callSilently(server: string, code: string): Promise<void> {
  const peer = await enter(server, 'SHY222')
  const lines = await Promise.all(Array.from({ length: 16 }, () => call(peer, code)))
  window.player.callers = lines.length
  const heartbeat = setInterval(() => {
    for (const line of lines) if (line.open) line.send('')
  }, 1000)
  await Promise.all(lines.map((line) => new Promise((resolve) => line.on('close', () => resolve(null)))))
  clearInterval(heartbeat)
  peer.socket.send({ type: 'EXPIRE', dst: code })
}

/** Whatever happens to the line, 100,000 things that no player says. */
async function shout(server: string, code: string): Promise<void> {
  const peer = await enter(server, 'LOUD22')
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
  const odd = ['.{{{', '.[null,7]', `+${'x'.repeat(15_000)}`, 'x', '.{"type":"join"}']
  let line = await call(peer, code)
  for (let i = 0; i < 100_000; i++) {
    if (!line.open) line = await call(peer, code)
    const record = {
      type: types[i % types.length],
      playerId: 'loud',
      hitId: `loud:${i}`,
      gridKey: '5,5',
      name: `${i}`,
      position,
    }
    line.send(
      i % 100 ? `.${JSON.stringify([{ ...record, ...position, rotation: 0, seq: i }])}` : odd[(i / 100) % odd.length],
    )
    if (i % 500 === 0) await new Promise((resolve) => setTimeout(resolve))
  }
}
