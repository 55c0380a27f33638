import { expect, test } from 'vitest'
import { type Folder, isRow } from '../../panel'
import { consoleFolders } from '.'
import { steeringFolders } from './steering'

/** Counts the controls of a folder itself, then those of each folder within it, from top to bottom. */
function countRows({ rows }: Folder): number[] {
  const counts = [rows.filter(isRow).length]
  for (const item of rows) {
    if (isRow(item)) continue
    const [own, ...inner] = countRows(item)
    if (item.title === undefined) counts[0] += own
    else counts.push(own)
    counts.push(...inner)
  }
  return counts
}

const list = (folders: readonly Folder[]) =>
  `\n${folders.map((folder) => `${folder.title}: ${countRows(folder).join(' ')}`).join('\n')}\n`

test('the panels show all their controls', () => {
  expect(list(consoleFolders)).toBe(`
🎨 Texture Compare: 1
🐦 NPC Pigeons: 7
🔊 Coo Ring Tuning: 12 15
🕊️ Flight Camera Quick: 0 5 5 8
🌫️ Tile Edge Fade: 3
Ground Fog: 3
Player Glide Cycle: 16
🏔️ TERRAIN DISPLACEMENT: 5 1
🚀 Speed Controls: 1
🎏 Windsock Settings: 5
🔍 Clue Testing: 5 19
Coo Effect Settings: 0 6 4 7 15 2 4 2 3 4
Pigeon Controls: 4
Pigeon Appearance: 6
Camera Controls: 0 4 3 3 5 4 4 3 4 4
Trail: 6
Ground / Map Distance: 4
Render Pipeline: 0 2 3 2 4 5 7 6
Cloud Settings: 4
NPC Wing Animation: 18
Shader Settings: 0 3 1 4 5 3 3 2 33 6 4 7 1 1 25 0 3 3 4 3 3 3 3 7 3 5 4 3 2 5 21 3 3 5 7 10 11 6
Screen Effects: 1
Performance Toggles: 15
Export / Import Settings: 6
Quick Actions: 8
Debug Cheats: 5
Cityscape Match: 2 2 3 4
Live Info: 4
`)
  expect(list(steeringFolders)).toBe(`
Turn Response: 8
Bank Feel: 4
Turn Strength: 4
Speed Feel: 6
Tricks: 14
Living Pose: 9
Hover / Brake: 1
Bird Look: 5
Altitude: 18
Camera: 8
`)
})
