/*
 * Once mounted, a multiplayer game listens for one event, chosen by its mode; a game played alone
 * listens for none. Soulmate reports place and steer that pigeon, and the first one marked as
 * found starts the ending. In `findEachOther`, a found player leads to the visual, then the result
 * for the view, then the celebration.
 */
import { onMounted } from 'vue'
import { type GameEvents, gameEvents } from '@/core/EventBus'
import { parseSectionKey } from '@/core/tileMaths'
import { i18n } from '@/i18n/i18n'
import type { GameContext } from '../context'

/** Ends a game with others for all players at once. The host says when, and until then where the soulmate is. */
export function useSharedEnding(game: GameContext): void {
  const { view, options } = game
  // Reports that arrive after the find still move the pigeon, but this keeps them from starting
  // the ending again.
  let hasEnded = false

  function handleServerSoulmateUpdate({ gridKey, position, velocity, found, foundBy, seq }: Update) {
    const { gridSectionManager: sections, pigeonManager, networkManager } = game.world ?? {}
    if (!sections || !pigeonManager) return
    const { gx, gz } = parseSectionKey(gridKey)
    const { minGX, maxGX, minGZ, maxGZ } = sections.worldGridBounds
    // NaN fails these comparisons too, so a key without usable numbers counts as outside the
    // world.
    const isInWorld = gx >= minGX && gx <= maxGX && gz >= minGZ && gz <= maxGZ
    // The host is another player, who may send anything.
    if (!isInWorld || ![position.x, position.y, position.z].every(Number.isFinite)) return
    const home = game.store.soulmateGridSection
    // Without a stored home, `home?.x` is undefined and differs from `gx`, so `home.z` is not
    // read.
    if (!sections.serverSoulmateReceived || home?.x !== gx || home.z !== gz) {
      sections.setServerSoulmateGridSection(gx, gz)
    }
    // Tried again with each report while there is no soulmate pigeon, because its section may load
    // later.
    if (!sections.chosenPigeon) sections.spawnSoulmateIfLoaded(gx, gz)
    pigeonManager.updateSoulmateFromServer(position, velocity, seq)
    if (!found || hasEnded) return
    hasEnded = true
    pigeonManager.markSoulmateFoundVisual()
    game.ending.handleSoulmateFound({ isLocalFinder: foundBy === networkManager?.playerId })
  }

  function handlePlayerFound(result: GameEvents['playerFound']) {
    const { finderId, foundId, isFinderLocalPlayer, isFoundLocalPlayer } = result
    const { remotePlayerManager: others, playerManager } = game.world ?? {}
    if (!isFoundLocalPlayer) others?.applyFoundVisual(foundId)
    else if (playerManager?.playerObject) others?.applyFoundVisualToMesh(playerManager.playerObject)
    const isEarned = isFinderLocalPlayer || isFoundLocalPlayer
    // The picture shows the other player: a local finder passes `foundId`, a local found player
    // `finderId`. Bystanders take none.
    if (isEarned) void game.ending.takeSnapshot(others?.getMesh(isFinderLocalPlayer ? foundId : finderId))
    view.findEachOtherResult = {
      finderName: nameOf(finderId, isFinderLocalPlayer),
      foundName: nameOf(foundId, isFoundLocalPlayer),
      isFinderLocalPlayer,
      isFoundLocalPlayer,
    }
    game.ending.celebrate(isEarned)
  }

  function nameOf(playerId: string, isLocal: boolean): string {
    if (isLocal) return i18n.global.t('game.you')
    return game.world?.networkManager?.getDisplayName(playerId) || i18n.global.t('game.player')
  }

  onMounted(() => {
    if (!options.isMultiplayer) return
    if (options.gameMode === 'findEachOther') gameEvents.on('playerFound', handlePlayerFound)
    else gameEvents.on('soulmateUpdate', handleServerSoulmateUpdate)
  })
}

type Update = GameEvents['soulmateUpdate']
