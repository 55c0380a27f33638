import { WebSocket } from 'ws'

const GAME = { city: 'paris', gameMode: 'soulmate' }
/** What it waits for at once. */
const HANDS = 64

/** `port address seconds`: holds all sockets it can get, opens rooms and tries codes, all as fast as it is answered. Prints what it got. */
export default async function attack([port, address, seconds]: string[]): Promise<number> {
  const end = performance.now() + Number(seconds) * 1000
  const headers = { 'x-forwarded-for': address }
  const got = { sockets: 0, rooms: 0, codes: 0, refusals: 0 }

  async function ask(what: string, body = {}): Promise<string> {
    const response = await fetch(`http://127.0.0.1:${port}/matchmake/${what}`, {
      method: 'POST',
      headers: { ...headers, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    })
    return (await response.json()).error ?? ''
  }

  const openSocket = (id: string) =>
    new Promise<void>((resolve) => {
      const socket = new WebSocket(`ws://127.0.0.1:${port}/peer/peerjs?key=peerjs&token=x&id=${id}`, { headers })
      const refuse = () => {
        got.refusals++
        resolve()
      }
      socket.on('error', refuse).on('open', () => {
        got.sockets++
        resolve()
      })
    })

  async function work(hand: number): Promise<void> {
    for (let i = 0; performance.now() < end; i++) {
      if (hand % 4 === 0) await openSocket(`x${hand}-${i}`)
      else if (hand % 4 === 1) got[(await ask('create/game', GAME)) ? 'refusals' : 'rooms']++
      else got[(await ask(`joinById/${hand}X${i}`)) === 'too-many-codes' ? 'refusals' : 'codes']++
    }
  }
  await Promise.all(Array.from({ length: HANDS }, (_, hand) => work(hand)))
  console.log(JSON.stringify(got))
  return 0
}
