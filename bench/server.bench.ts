/*
 * Runs servers and bots as child processes on this machine and turns the JSON that the bots print
 * into figures. Each setup starts Redis first if it has several servers, then the servers one by
 * one, then the bots. The first output of Redis or a server is taken as the sign that it is ready.
 * All children are stopped at the end, even after an error, so that the next setup finds the ports
 * free.
 */
import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Bench } from '../scripts/bench'

const SECONDS = 10
/** How many processes run the bots. */
const FLOCKS = 2
const REDIS_PORT = 6391
/** Arguments of the attacker: port, address, and enough seconds to last until all poses are counted. */
const ATTACK = ['2570', '203.0.113.5', '25']

/**
 * Measures how old a pose is when it arrives, with rooms of four players who send twenty a second, and once more while
 * one address attacks the server. With Redis, the players of a room enter through two processes.
 */
export default async function (bench: Bench): Promise<void> {
  await carry(bench, 'one process', 200, 1)
  await carry(bench, 'under attack', 200, 1, true)
  if (bench.long) await carry(bench, 'three processes over Redis', 500, 3)
}

async function carry(bench: Bench, what: string, rooms: number, processes: number, isAttacked = false): Promise<void> {
  const running: ChildProcess[] = []
  const start = (command: string, args: string[], env = {}) => {
    // Output is piped because it is awaited or parsed here, while errors go straight to the
    // terminal.
    const child = spawn(command, args, { env: { ...process.env, ...env }, stdio: ['ignore', 'pipe', 'inherit'] })
    running.push(child)
    return child
  }
  try {
    // With one process this is false, and spreading false into the settings below adds nothing.
    const redis =
      processes > 1 && start('redis-server', ['--port', String(REDIS_PORT), '--save', '', '--appendonly', 'no'])
    if (redis) await once(redis.stdout ?? redis, 'data')
    const addresses: string[] = []
    const servers: ChildProcess[] = []
    for (let i = 0; i < processes; i++) {
      const PORT = String(2570 + i)
      const shared = { REDIS_URL: `redis://127.0.0.1:${REDIS_PORT}`, PUBLIC_ADDRESS: `127.0.0.1:${PORT}` }
      const settings = { PORT, TRUST_PROXY: '1', ...(redis && shared) }
      const server = start(process.execPath, ['scripts/run.mjs', 'server/main.ts'], settings)
      await once(server.stdout ?? server, 'data')
      servers.push(server)
      addresses.push(`ws://127.0.0.1:${PORT}`)
    }
    // The rooms are split evenly: 200 rooms make 100 for each of two flocks, 500 make 250. The
    // number of rooms should be a multiple of FLOCKS.
    const flocks = Array.from({ length: FLOCKS }, () =>
      start(process.execPath, [
        'scripts/run.mjs',
        'bench/bots.ts',
        String(rooms / FLOCKS),
        String(SECONDS),
        ...addresses,
      ]),
    )
    const attacker = isAttacked && start(process.execPath, ['scripts/run.mjs', 'bench/attacker.ts', ...ATTACK])
    // The readers are attached right after the start, so no output is missed. The first place
    // holds false if there is no extra load, and the flocks follow.
    const [gains, ...results] = await Promise.all([
      attacker && read<Record<string, number>>(attacker),
      ...flocks.map((flock) => read<Result>(flock)),
    ])
    // Asked before the servers are stopped, since ps knows only living processes.
    const busy = servers.map(({ pid }) =>
      execFileSync('ps', ['-o', '%cpu=', '-p', String(pid)])
        .toString()
        .trim(),
    )
    // The worst flock counts: medians of 40 and 55 ms are reported as 55. For arrivals it is the
    // smallest share.
    const worst = (key: keyof Result) => Math.max(...results.map((result) => result[key])).toFixed(0)
    bench.count(`${rooms} rooms, ${what}: a pose is`, `${worst('median')} ms old, 99 % under ${worst('most')}`)
    bench.count('poses that arrived', `${(100 * Math.min(...results.map(({ arrived }) => arrived))).toFixed(0)} %`)
    bench.count('the servers are busy for', busy.join(', '), '% of a core')
    if (gains) {
      const { sockets, rooms, codes, refusals } = gains
      bench.count('the attacker got', `${sockets} sockets, ${rooms} rooms, ${codes} codes, ${refusals} refusals`)
    }
  } finally {
    // In reverse order the bots go first, then the servers. For a child that has already ended
    // kill returns false, and waiting for its exit would never finish.
    for (const child of running.reverse()) if (child.kill()) await once(child, 'exit') // Redis ends last
  }
}

/**
 * What a flock prints: ages in milliseconds, and the share of poses that arrived, from 0 to 1.
 */
interface Result {
  median: number
  most: number
  arrived: number
}

async function read<Answer>(child: ChildProcess): Promise<Answer> {
  let text = ''
  child.stdout?.on('data', (data) => {
    text += data
  })
  // Unlike exit, close comes after the output streams have ended, so the text is complete. Output
  // that is not JSON makes the promise reject.
  await once(child, 'close')
  return JSON.parse(text)
}
