import * as v from 'valibot'
import { isCityId } from '@/core/cities'
import type { CityId } from '@/core/cities/types'

// All that players tell one another. What arrives is checked and copied by these tables: nothing else gets in, whoever
// sent it. Who sent it, the transport knows: a message never says so.

const real = v.pipe(v.number(), v.finite())
const count = v.pipe(v.number(), v.safeInteger(), v.minValue(0))
const text = (longest: number) => v.pipe(v.string(), v.maxLength(longest))
const isSo = v.optional(v.pipe(v.unknown(), v.transform(Boolean)), false)

/** World units: no city is so large. */
const coordinate = v.pipe(real, v.minValue(-1e6), v.maxValue(1e6))
const place = v.object({ x: coordinate, y: coordinate, z: coordinate })
const mapPlace = v.object({ x: coordinate, z: coordinate })
const playerId = v.pipe(text(64), v.nonEmpty())
const hitId = text(64)
/** "12,-7". One section has one key: "012,-7" is none. */
const gridKey = v.pipe(text(16), v.regex(/^(0|-?[1-9]\d*),(0|-?[1-9]\d*)$/))
const city = v.custom<CityId>((id) => typeof id === 'string' && isCityId(id))
const gameMode = v.picklist(['soulmate', 'findEachOther'])

const move = {
  ...place.entries,
  /** Heading, radians. */
  rotation: real,
  /** Counts what a player sends: a late move is no news. */
  seq: real,
  /** On a roof. */
  landed: isSo,
  /** How much higher the bird is drawn. */
  alt: v.fallback(
    v.pipe(
      real,
      v.transform((height) => Math.max(-500, Math.min(500, height))),
    ),
    0,
  ),
}
const coo = {
  position: place,
  radius: v.pipe(real, v.minValue(0), v.maxValue(500)),
  seq: v.fallback(real, 0),
}
const hit = { hitId, position: place }
const sectionHits = v.object({ totalPigeons: count, pigeonsHit: count })
const landmark = { osmRef: text(200), name: text(200), position: mapPlace }
const soulmate = { gridKey, found: v.boolean(), foundBy: text(64), seq: real }

const hostSnapshot = v.object({
  city,
  gameMode,
  sessionSeed: real,
  gameOver: v.boolean(),
  players: v.pipe(v.array(v.object({ playerId, ...move, score: count })), v.maxLength(64)),
  gridHitData: v.record(gridKey, sectionHits),
  processedHitIds: v.array(hitId),
  landmarks: v.pipe(v.array(v.object({ ...landmark, playerId })), v.maxLength(500)),
  soulmate: v.nullable(v.object({ ...soulmate, ...place.entries, velocityX: real, velocityZ: real })),
})

/** From a player to the host. */
export const toHost = {
  /** Whoever has played already shows a part of the game's key: see `gameKey.ts`. */
  join: v.object({ gameKey: v.fallback(text(64), '') }),
  leave: v.object({}),
  playerMove: v.object(move),
  pigeonHit: v.object({ ...hit, gridKey }),
  playerCoo: v.object(coo),
  soulmateFound: v.object({ position: v.fallback(v.nullable(place), null) }),
  playerFound: v.object({ targetPlayerId: playerId, position: place }),
  recentHitsRequest: v.object({ gridKeys: v.array(v.unknown()) }),
  landmarkDiscovered: v.object(landmark),
}

/** From the host to the players, itself among them. */
export const fromHost = {
  /** Before anything else to those who come back: another part of the game's key. */
  hostProof: v.object({ gameKey: text(64) }),
  playerJoined: v.object({ playerId, position: place }),
  playerLeft: v.object({ playerId }),
  playerMoved: v.object({ playerId, ...move }),
  playerCooed: v.object({ playerId, ...coo }),
  pigeonHit: v.object({ ...hit, gridKey, ...sectionHits.entries }),
  scoreUpdate: v.object({ playerId, score: count }),
  soulmateUpdate: v.object({ ...soulmate, position: place, velocity: mapPlace }),
  soulmateFound: v.object({ playerId, position: place }),
  gridHitDataSync: v.object({ data: v.record(gridKey, sectionHits) }),
  recentHitsSync: v.object({ data: v.record(gridKey, v.array(v.object(hit))) }),
  playerFound: v.object({ finderId: playerId, foundId: playerId, position: place }),
  landmarkDiscovered: v.object({ ...landmark, playerId }),
  hostSettings: v.object({
    city,
    gameMode,
    hostPlayerId: playerId,
    gameKey: text(64),
    /** The code that was read out, whatever the room is called after its hosts have changed. */
    originalRoomId: text(64),
    migrationCount: count,
    windSeed: real,
    /** Seconds. */
    windElapsed: v.fallback(real, 0),
  }),
  hostStateSnapshot: v.object({ snapshot: hostSnapshot }),
  gameStart: v.object({}),
  joinRejected: v.object({ reason: v.fallback(text(64), 'join-rejected') }),
}

type Schema = v.GenericSchema
type Messages<Table extends Record<string, Schema>> = { [Type in keyof Table]: v.InferOutput<Table[Type]> }
export type ToHost = Messages<typeof toHost>
export type FromHost = Messages<typeof fromHost>

export type GameMode = v.InferOutput<typeof gameMode>
export type HostSnapshot = v.InferOutput<typeof hostSnapshot>
export type Soulmate = NonNullable<HostSnapshot['soulmate']>
export type Landmark = FromHost['landmarkDiscovered']
/** Where a player was last seen, and how. */
export type Pose = ToHost['playerMove']

const game = v.object({ city, gameMode })

/** What is to be played in a new room. */
export function readGame(options: unknown): v.InferOutput<typeof game> | null {
  const result = v.safeParse(game, options)
  return result.success ? result.output : null
}

/** One message on its way. */
export type WireRecord = { readonly type: string } & Readonly<Record<string, unknown>>

export const isWireRecord = (data: unknown): data is WireRecord =>
  typeof data === 'object' && data !== null && typeof (data as WireRecord).type === 'string'

/** A clean copy of a message, or null when it is none of its kind. */
export function read<Table extends Record<string, Schema>, Type extends keyof Table & string>(
  table: Table,
  type: Type,
  message: unknown,
): Messages<Table>[Type] | null {
  const result = v.safeParse(table[type], message, { abortEarly: true })
  return result.success ? (result.output as Messages<Table>[Type]) : null
}
