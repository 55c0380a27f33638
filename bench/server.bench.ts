import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Bench } from '../scripts/bench'

const SECONDS = 10
/** Processes full of players. */
const FLOCKS = 2
const REDIS_PORT = 6391

/** Rooms of four who send twenty poses a second: how old is a pose when it arrives? With Redis, half the players come in through another process. */
export default async function (bench: Bench): Promise<void> {
  await carry(bench, 'one process', 200, 1)
  if (bench.long) await carry(bench, 'three processes over Redis', 500, 3)
}

async function carry(bench: Bench, what: string, rooms: number, processes: number): Promise<void> {
  const running: ChildProcess[] = []
  const start = (command: string, args: string[], env = {}) => {
    const child = spawn(command, args, { env: { ...process.env, ...env }, stdio: ['ignore', 'pipe', 'inherit'] })
    running.push(child)
    return child
  }
  try {
    const redis =
      processes > 1 && start('redis-server', ['--port', String(REDIS_PORT), '--save', '', '--appendonly', 'no'])
    if (redis) await once(redis.stdout ?? redis, 'data')
    const addresses: string[] = []
    const servers: ChildProcess[] = []
    for (let i = 0; i < processes; i++) {
      const PORT = String(2570 + i)
      const shared = { REDIS_URL: `redis://127.0.0.1:${REDIS_PORT}`, PUBLIC_ADDRESS: `127.0.0.1:${PORT}` }
      const server = start(process.execPath, ['scripts/run.mjs', 'server/main.ts'], { PORT, ...(redis && shared) })
      await once(server.stdout ?? server, 'data')
      servers.push(server)
      addresses.push(`ws://127.0.0.1:${PORT}`)
    }
    const flocks = Array.from({ length: FLOCKS }, () =>
      start(process.execPath, [
        'scripts/run.mjs',
        'bench/bots.ts',
        String(rooms / FLOCKS),
        String(SECONDS),
        ...addresses,
      ]),
    )
    const results = await Promise.all(flocks.map(read))
    const busy = servers.map(({ pid }) =>
      execFileSync('ps', ['-o', '%cpu=', '-p', String(pid)])
        .toString()
        .trim(),
    )
    const worst = (key: keyof Result) => Math.max(...results.map((result) => result[key])).toFixed(0)
    bench.count(`${rooms} rooms, ${what}: a pose is`, `${worst('median')} ms old, 99 % under ${worst('most')}`)
    bench.count('poses that arrived', `${(100 * Math.min(...results.map(({ arrived }) => arrived))).toFixed(0)} %`)
    bench.count('the servers are busy for', busy.join(', '), '% of a core')
  } finally {
    for (const child of running.reverse()) if (child.kill()) await once(child, 'exit') // Redis outlives those who use it
  }
}

interface Result {
  median: number
  most: number
  arrived: number
}

async function read(flock: ChildProcess): Promise<Result> {
  let text = ''
  flock.stdout?.on('data', (data) => {
    text += data
  })
  await once(flock, 'close')
  return JSON.parse(text)
}
