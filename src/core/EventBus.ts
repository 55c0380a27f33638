import type { Vec3 } from './cities/values'

type Handler<Payload> = (payload: Payload) => void

/** Synchronous publish and subscribe. `Events` maps each event name to its payload. */
export class EventBus<Events extends object> {
  readonly listeners = new Map<keyof Events, Set<Handler<never>>>()

  /** Subscribes to an event. Returns a function that unsubscribes; calling it twice does no harm. */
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

/** Events of a running game. `gridKey` is the key of a section, "12,-7". */
export interface GameEvents {
  /** A coo has hit a pigeon of the city. */
  pigeonHit: { hitId: string; gridKey: string; position: Vec3; isSoulmate: boolean }
  /** The soulmate has been found. `playerId` is only set when the network reports it. */
  soulmateFound: { position: Vec3; playerId?: string; isLocalPlayer?: boolean }
  /** A score has changed by `delta`. The player is only given in a multiplayer game. */
  scoreChanged: { score: number; delta: number; playerId?: string; isLocalPlayer?: boolean }
  gridHitDataUpdated: { gridKey: string; totalPigeons: number; pigeonsHit: number }
  /** The bird has entered the section with these indices. */
  gridSectionChanged: { x: number; z: number }
  /** This player starts a coo in a multiplayer game. */
  playerCoo: { position: Vec3; radius: number }
  /** This player's coo has reached another player in a find-each-other game. */
  playerFoundLocal: { targetPlayerId: string; position: Vec3 }

  // Events that the network session reports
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
    alt: number // units to add to the height at which the bird is drawn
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
    foundBy: string // id of the player who found it, "" before
    seq: number
  }
}

/** The bus for the events of the running game. It is cleared when a game ends. */
export const gameEvents = new EventBus<GameEvents>()
