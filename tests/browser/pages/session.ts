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
  await navigator.mediaDevices.getUserMedia({ audio: true }) // else Chromium hides the machine from itself
  const session = new WebRtcNetworkManager(server, [])
  const told: string[] = []
  const heard = new Map<string, number>()
  session.onHostMigrating = () => told.push('reconnecting')
  session.onHostMigrated = () => told.push('goes on')
  session.onDisconnected = (reason) => told.push(reason)
  session.onPlayerMoved = ({ playerId }) => heard.set(playerId, performance.now())
  let angle = 0
  setInterval(() => {
    angle += 0.03
    session.sendPosition(100 * Math.cos(angle), 100, 100 * Math.sin(angle), -angle)
  }, 50)
  return {
    session,
    told,
    /** How many others are seen to fly. */
    company: () =>
      [...session.remotePlayers.keys()].filter((id) => performance.now() - (heard.get(id) ?? -RECENTLY) < RECENTLY)
        .length,
    shout: (code: string) => shout(server, code),
  }
}

/** Whatever happens to the line, 100,000 things that no player says. */
async function shout(server: string, code: string): Promise<void> {
  const { hostname, port } = new URL(server)
  const peer = new Peer('LOUD22', { host: hostname, port: Number(port), path: '/peer', secure: false, config: {} })
  await new Promise<void>((resolve) => peer.on('open', () => resolve()))
  const call = () =>
    new Promise<ReturnType<Peer['connect']>>((resolve) => {
      const line = peer.connect(code, { reliable: true, serialization: 'raw' })
      line.on('open', () => resolve(line))
    })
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
  let line = await call()
  for (let i = 0; i < 100_000; i++) {
    if (!line.open) line = await call()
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
