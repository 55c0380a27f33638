import { logError } from './logError'
import { serve } from './serve'

/**
 * Runs the server until the process gets SIGINT or SIGTERM, then ends all rooms. `--beside-page` is for `npm start`: if
 * the port is taken, it leaves the players to the server that runs there.
 *
 * The script in `package.json` uses `exec`, since a shell between npm and this process would not pass on the signal.
 * Windows has no `exec`, and runs the command after `||`.
 */
export default async function main([option]: string[]): Promise<number> {
  const { PORT = 2567, REDIS_URL: redisUrl, PUBLIC_ADDRESS: publicAddress, TRUST_PROXY = '0' } = process.env
  const proxies = Number(TRUST_PROXY === 'true' ? 1 : TRUST_PROXY)
  if (!Number.isInteger(proxies) || proxies < 0)
    throw new Error('TRUST_PROXY is how many proxies stand before the server.')
  const server = await serve({ port: Number(PORT), redisUrl, publicAddress, proxies }).catch((error) => {
    if (error.code !== 'EADDRINUSE') throw error
  })
  if (!server) {
    if (option !== '--beside-page') throw new Error(`Port ${PORT} is taken.`)
    console.log(`Port ${PORT} is taken: players meet at the server that is there.`)
    return 0
  }
  console.log(`Players meet at port ${server.port}.`)
  process.on('uncaughtException', logError) // an error in one game must not end all others
  await new Promise((resolve) => {
    // Ctrl+C sends SIGINT twice, once through npm. Without a listener, the second would end the process at once.
    for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, resolve)
  })
  await server.close()
  return 0
}
