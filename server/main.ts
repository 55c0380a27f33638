import { serve } from './serve'

/** `npm run server`: until it is asked to end. Players are sent home first. */
export default async function main(): Promise<number> {
  const { PORT = 2567, REDIS_URL: redisUrl, PUBLIC_ADDRESS: publicAddress } = process.env
  const server = await serve({ port: Number(PORT), redisUrl, publicAddress }).catch((error) => {
    if (error.code !== 'EADDRINUSE') throw error
    console.log(`Port ${PORT} is taken: players meet at the server that is there.`)
  })
  if (!server) return 0
  console.log(`Players meet at port ${server.port}.`)
  await new Promise((resolve) => {
    for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, resolve)
  })
  await server.close()
  return 0
}
