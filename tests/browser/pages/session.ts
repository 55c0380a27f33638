import { WebRtcNetworkManager } from '@/net/peers/WebRtcNetworkManager'

/** A player without a game, who writes down what is told. */
export async function startSession(server: string) {
  await navigator.mediaDevices.getUserMedia({ audio: true }) // else Chromium hides the machine from itself
  const session = new WebRtcNetworkManager(server, [])
  const told: string[] = []
  session.onHostMigrating = () => told.push('reconnecting')
  session.onHostMigrated = () => told.push('goes on')
  session.onDisconnected = (reason) => told.push(reason)
  session.onPlayerLeft = ({ playerId }) => told.push(`${session.getDisplayName(playerId)} left`)
  let x = 0
  const flying = setInterval(() => session.sendPosition(x++, 100, 0, 0), 50)
  return { session, told, land: () => clearInterval(flying) }
}
