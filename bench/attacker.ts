import { WebSocket } from 'ws'

const GAME = { city: 'paris', gameMode: 'soulmate' }
/** How many requests are under way at the same time. */
const CONCURRENCY = 64

/**
 * Attacks a server from one address for some seconds: takes all sockets that it can get, opens rooms and guesses codes,
 * each as soon as the last answer has come. Prints what it got.
 */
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

  async function work(worker: number): Promise<void> {
    for (let i = 0; performance.now() < end; i++) {
      if (worker % 4 === 0) await openSocket(`x${worker}-${i}`)
      else if (worker % 4 === 1) got[(await ask('create/game', GAME)) ? 'refusals' : 'rooms']++
      else got[(await ask(`joinById/${worker}X${i}`)) === 'too-many-codes' ? 'refusals' : 'codes']++
    }
  }
  await Promise.all(Array.from({ length: CONCURRENCY }, (_, worker) => work(worker)))
  console.log(JSON.stringify(got))
  return 0
}
