import type { Vec3 } from './cities/values'

type Handler<Payload> = (payload: Payload) => void

/** Synchronous publish and subscribe. `Events` maps each event name to its payload. */
export class EventBus<Events extends object> {
  readonly listeners = new Map<keyof Events, Set<Handler<never>>>()

  /** Returns what ends the subscription; calling that twice does no harm. */
  on<Name extends keyof Events>(event: Name, handler: Handler<Events[Name]>): () => void {
    let handlers = this.listeners.get(event)
    if (!handlers) {
      handlers = new Set()
      this.listeners.set(event, handlers)
    }
    handlers.add(handler)
    return () => this.off(event, handler)
  }

  off<Name extends keyof Events>(event: Name, handler: Handler<Events[Name]>): void {
    this.listeners.get(event)?.delete(handler)
  }

  /** Calls the handlers in the order in which they subscribed. One that throws is logged and the others still run. */
  emit<Name extends keyof Events>(event: Name, payload: Events[Name]): void {
    const handlers = this.listeners.get(event) as Set<Handler<Events[Name]>> | undefined
    if (!handlers) return
    for (const handler of handlers) {
      try {
        handler(payload)
      } catch (error) {
        console.error(`Error in event handler for ${String(event)}:`, error)
      }
    }
  }

  clear(): void {
    this.listeners.clear()
  }
}

/** What happens in a game, and what is said about it. A `gridKey` names a section: "12,-7". */
export interface GameEvents {
  /** A coo has hit a pigeon of the city. */
  pigeonHit: { hitId: string; gridKey: string; position: Vec3; isSoulmate: boolean }
  /** Found by a coo here, or told by the network: only then there is a `playerId`. */
  soulmateFound: { position: Vec3; playerId?: string; isLocalPlayer?: boolean }
  /** The players are named in a network game only. */
  scoreChanged: { score: number; delta: number; playerId?: string; isLocalPlayer?: boolean }
  gridHitDataUpdated: { gridKey: string; totalPigeons: number; pigeonsHit: number }
  /** The bird has entered another section: its indices. */
  gridSectionChanged: { x: number; z: number }
  /** The player starts a coo in a network game. */
  playerCoo: { position: Vec3; radius: number }
  /** The player's coo has reached another player in a find-each-other game. */
  playerFoundLocal: { targetPlayerId: string; position: Vec3 }

  // What the network reports
  playerJoined: { playerId: string; position: Vec3 }
  playerLeft: { playerId: string }
  remotePlayerMoved: {
    playerId: string
    x: number
    y: number
    z: number
    rotation: number // heading, radians
    seq: number
    landed: boolean
    alt: number // how much higher that bird is drawn
  }
  remotePlayerCooed: { playerId: string; position: Vec3; radius: number }
  playerFound: {
    finderId: string
    foundId: string
    position: Vec3
    isFinderLocalPlayer: boolean
    isFoundLocalPlayer: boolean
  }
  landmarkDiscoveredRemote: {
    osmRef: string
    name: string
    position: { x: number; z: number }
    playerId: string
    isLocalPlayer: boolean
  }
  soulmateUpdate: {
    gridKey: string
    position: Vec3
    velocity: { x: number; z: number }
    found: boolean
    foundBy: string // "" before it is found
    seq: number
  }
}

/** Lives as long as the page; the end of a game clears it. */
export const gameEvents = new EventBus<GameEvents>()
