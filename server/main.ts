import { serve } from './serve'

/**
 * `npm run server`: until it is asked to end. Players are sent home first. `--beside-page`: as a part of `npm start`.
 *
 * The script in `package.json` says `exec`, since the shell between npm and this process would keep the signal to itself.
 * Windows doesn't know that word, and takes the second half.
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
  await new Promise((resolve) => {
    for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, resolve)
  })
  await server.close()
  return 0
}
