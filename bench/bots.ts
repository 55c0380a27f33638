import { Client, type Room } from 'colyseus.js'
import { sendToRoom } from '@/net/room/RoomServerNetworkManager'

/**
 * What a bot knows of its room. Bots don't play whole games, which would need more of the machine than the server does:
 * they only send poses, and the last one in each room measures how old the others' are.
 */
interface State {
  players: Map<string, { x: number; seq: number }>
}

const POSE_MS = 50
const PLAYERS = 4
const GAME = { city: 'paris', gameMode: 'soulmate' }
/**
 * Milliseconds on a clock that all processes share. Poses carry it as their `x`, in 32 bits, so it begins anew after
 * 100 seconds.
 */
const clock = () => (performance.timeOrigin + performance.now()) % 100_000
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * Fills rooms with bots. Each room is opened at one of the addresses and joined at the next. Prints how old poses are
 * on arrival.
 */
export default async function fly([rooms, seconds, ...addresses]: string[]): Promise<number> {
  const ages: number[] = []
  let isMeasuring = false

  async function enter(room: Promise<Room<State>>): Promise<Room<State>> {
    const bot = await room
    bot.onMessage('*', () => {})
    return bot
  }

  function start(bot: Room<State>, looks: boolean): void {
    if (looks) {
      const known = new Map<string, number>()
      bot.onStateChange(({ players }) => {
        for (const [id, { x, seq }] of players) {
          if (id === bot.sessionId || seq === known.get(id)) continue
          known.set(id, seq)
          if (isMeasuring) ages.push((clock() - x + 100_000) % 100_000)
        }
      })
    } else bot.connection.events.onmessage = () => {}
    let seq = 0
    const send = () =>
      sendToRoom(bot, 'playerMove', { x: clock(), y: 100, z: 0, rotation: 0, seq: ++seq, landed: false, alt: 0 })
    setTimeout(() => setInterval(send, POSE_MS), Math.random() * POSE_MS)
  }

  for (let i = 0; i < Number(rooms); i++) {
    const headers = { 'x-forwarded-for': `198.18.${process.pid % 256}.${i}` } // each room has an address of its own
    const clients = addresses.map((address) => new Client(address, { headers }))
    const bots = [await enter(clients[i % clients.length].create('game', GAME))]
    const next = clients[(i + 1) % clients.length]
    while (bots.length < PLAYERS) bots.push(await enter(next.joinById(bots[0].roomId)))
    await pause(20) // the first state arrives meanwhile
    for (const [index, bot] of bots.entries()) start(bot, index === PLAYERS - 1)
  }
  await pause(5000)
  isMeasuring = true
  await pause(Number(seconds) * 1000)
  ages.sort((a, b) => a - b)
  const at = (share: number) => ages[Math.floor(ages.length * share)]
  const due = Number(rooms) * (PLAYERS - 1) * (1000 / POSE_MS) * Number(seconds)
  console.log(JSON.stringify({ median: at(0.5), most: at(0.99), arrived: ages.length / due }))
  return 0
}
