import * as v from 'valibot'
import { isCityId } from '@/core/cities'
import type { CityId } from '@/core/cities/types'

// Schemas of all messages between players and host. Incoming messages are checked and copied with them, which drops
// unknown fields. Messages to the host don't carry the sender's id: the transport knows it.

const real = v.pipe(v.number(), v.finite())
const count = v.pipe(v.number(), v.safeInteger(), v.minValue(0))
const text = (longest: number) => v.pipe(v.string(), v.maxLength(longest))
const truthy = v.optional(v.pipe(v.unknown(), v.transform(Boolean)), false)

/** World units, limited to far more than the size of any city. */
const coordinate = v.pipe(real, v.minValue(-1e6), v.maxValue(1e6))
const place = v.object({ x: coordinate, y: coordinate, z: coordinate })
const mapPlace = v.object({ x: coordinate, z: coordinate })
const playerId = v.pipe(text(64), v.nonEmpty())
const hitId = text(64)
/** Key of a section, "12,-7". Other spellings such as "012,-7" are refused, so that each section has one key. */
const gridKey = v.pipe(text(16), v.regex(/^(0|-?[1-9]\d*),(0|-?[1-9]\d*)$/))
const city = v.custom<CityId>((id) => typeof id === 'string' && isCityId(id))
const gameMode = v.picklist(['soulmate', 'findEachOther'])

const move = {
  ...place.entries,
  /** Heading in radians. */
  rotation: real,
  /** Sequence number of the player's message. A move that arrives after a newer one is ignored. */
  seq: real,
  /** Whether the bird sits on a roof. */
  landed: truthy,
  /** Units to add to the height at which the bird is drawn. */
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

/** Messages from a player to the host. */
export const toHost = {
  /** `gameKey`: the part of the game's key by which a returning player proves that it was in the game. */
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

/** Messages from the host to the players. The host's own game receives them too. */
export const fromHost = {
  /** First message to a returning player: the part of the game's key by which the host proves that it is one. */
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
    /** The code under which the game was opened. The room's own name changes with every new host. */
    originalRoomId: text(64),
    migrationCount: count,
    windSeed: real,
    /** Age of the wind in seconds. */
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
/** Position, heading and state of a player's bird. */
export type Pose = ToHost['playerMove']

const game = v.object({ city, gameMode })

/** Reads the city and game mode from the options of a room. Returns null if they are invalid. */
export function readGame(options: unknown): v.InferOutput<typeof game> | null {
  const result = v.safeParse(game, options)
  return result.success ? result.output : null
}

/** A message as transports carry it, not yet checked apart from its `type`. */
export type WireRecord = { readonly type: string } & Readonly<Record<string, unknown>>

export const isWireRecord = (data: unknown): data is WireRecord =>
  typeof data === 'object' && data !== null && typeof (data as WireRecord).type === 'string'

/** Checks a message with the schema for its type. Returns a copy without unknown fields, or null if it is invalid. */
export function read<Table extends Record<string, Schema>, Type extends keyof Table & string>(
  table: Table,
  type: Type,
  message: unknown,
): Messages<Table>[Type] | null {
  const result = v.safeParse(table[type], message, { abortEarly: true })
  return result.success ? (result.output as Messages<Table>[Type]) : null
}
