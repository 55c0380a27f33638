import { MapSchema, type SchemaType, schema } from '@colyseus/schema'

// The state of a room, which is kept in sync with all its players. Only changes are sent, once per tick.

export const PlayerState = schema({
  x: 'float32',
  y: 'float32',
  z: 'float32',
  rotation: 'float32',
  alt: 'float32',
  landed: 'boolean',
  seq: 'uint32',
  score: 'uint16',
})
export type PlayerState = SchemaType<typeof PlayerState>

export const SoulmateState = schema({
  gridKey: 'string',
  x: 'float32',
  y: 'float32',
  z: 'float32',
  velocityX: 'float32',
  velocityZ: 'float32',
  found: 'boolean',
  foundBy: 'string',
  seq: 'uint32',
})

export const FlightState = schema({
  city: 'string',
  gameMode: 'string',
  players: { map: PlayerState, default: new MapSchema<PlayerState>() },
  soulmate: SoulmateState,
})
export type FlightState = SchemaType<typeof FlightState>
