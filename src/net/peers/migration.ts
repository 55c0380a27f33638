import type { SectionHitRecord } from '@/core/GridCoverage'
import { MIGRATION_HIT_ID_KEEP } from '../host/HostAuthority'
import type { HostSnapshot, Pose } from '../messages'
import type { SessionState } from '../SessionState'

const START: Pose = { x: 0, y: 100, z: 0, rotation: 0, seq: 0, landed: false, alt: 0 }

/** Builds a snapshot of the game from what this player alone knows. */
export function ownView(session: SessionState, city: HostSnapshot['city']): HostSnapshot {
  const { playerId: ownId, remotePlayers, scores, seq, soulmate } = session
  const own = { ...(session.ownPose ?? START), seq }
  const players = [...session.knownPlayerIds].map((playerId) => ({
    playerId,
    ...(playerId === ownId ? own : (remotePlayers.get(playerId) ?? START)),
    score: scores.get(playerId) ?? 0,
  }))
  return {
    city,
    gameMode: session.gameMode,
    sessionSeed: Date.now() & 0x7fffffff,
    gameOver: session.find !== null,
    players,
    gridHitData: Object.fromEntries(session.gridHitData),
    processedHitIds: [...session.seenHitIds],
    landmarks: [...session.landmarks.values()],
    soulmate: soulmate && {
      gridKey: soulmate.gridKey,
      ...soulmate.position,
      velocityX: soulmate.velocity.x,
      velocityZ: soulmate.velocity.z,
      found: soulmate.found,
      foundBy: soulmate.foundBy,
      seq: soulmate.seq,
    },
  }
}

/**
 * Combines this player's view of the game with the host's last snapshot, which may be ten seconds old. The newer or
 * higher value counts.
 */
export function mergeSnapshots(own: HostSnapshot, hosts: HostSnapshot | null): HostSnapshot {
  if (!hosts) return own
  const landmarks = new Map([...hosts.landmarks, ...own.landmarks].map((landmark) => [landmark.osmRef, landmark]))
  const isOwnSoulmateNewer =
    !hosts.soulmate ||
    (own.soulmate && (own.soulmate.seq >= hosts.soulmate.seq || (own.soulmate.found && !hosts.soulmate.found)))
  return {
    ...hosts,
    gameOver: own.gameOver || hosts.gameOver,
    players: own.players.map((player) => {
      const known = hosts.players.find(({ playerId }) => playerId === player.playerId)
      const newer = known && known.seq > player.seq ? known : player
      return { ...newer, score: Math.max(player.score, known?.score ?? 0) }
    }),
    gridHitData: mergeSections(hosts.gridHitData, own.gridHitData),
    processedHitIds: [...new Set([...hosts.processedHitIds, ...own.processedHitIds])].slice(-MIGRATION_HIT_ID_KEEP),
    landmarks: [...landmarks.values()],
    soulmate: isOwnSoulmateNewer ? own.soulmate : hosts.soulmate,
  }
}

type Sections = Record<string, SectionHitRecord>

function mergeSections(hosts: Sections, own: Sections): Sections {
  const merged = { ...hosts }
  for (const [key, section] of Object.entries(own)) {
    merged[key] = { ...section, pigeonsHit: Math.max(section.pigeonsHit, hosts[key]?.pigeonsHit ?? 0) }
  }
  return merged
}
