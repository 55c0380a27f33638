import { expect, test } from 'vitest'

// "unread" marks the values that are only kept for the tuning console. This holds the marks to the code as far as words can
// tell: a marked value that somebody takes out of its group, and an unmarked one whose name stands nowhere else.

const files = import.meta.glob<string>(['/src/**/*.{ts,vue,glsl}', '!/src/**/*.test.ts', '!/src/tools/**'], {
  eager: true,
  query: '?raw',
  import: 'default',
})
const others = Object.entries(files).filter(([path]) => !/GameConstants|core\/cities/.test(path))
const words = new Set(others.flatMap(([, text]) => text.match(/\w+/g)))
/** These only hand values on to shaders, which take what they need. */
const readers = others.filter(([path]) => !/render\/city\/(parameters|building\/createBuildingMaterial)/.test(path))

/** What the code calls a group. Those of the game's constants keep their names. */
const aliases: Record<string, string> = {
  BUILDING_DEFAULTS: 'building',
  BuildingLook: 'building',
  TreeLook: 'tree|getTreeConfig\\(\\)',
  RoadLook: 'road|getRoadConfig\\(\\)',
  WaterLook: 'water|getWaterConfig\\(\\)',
  GrassLook: 'grass|getGrassConfig\\(\\)',
  TerrainLook: 'terrain|getTerrainConfig\\(\\)',
}

interface Value {
  group: string
  name: string
  isMarked: boolean
}

/** Each line that gives a name a value or a type. Its group is the innermost one around it. */
function valuesOf(table: string): Value[] {
  const groups: string[] = []
  return table.split('\n').flatMap((line) => {
    const [, name, rest] = /^ *(?:export (?:const|interface) )?(\w+)(.*)/.exec(line) ?? []
    if (line.endsWith('{')) groups.push(name)
    if (/^ *}/.test(line)) groups.pop()
    const isValue = /^\??: .*[^{]$/.test(rest)
    return isValue ? [{ group: groups[groups.length - 1], name, isMarked: /\/\/ unread\b/.test(line) }] : []
  })
}

function readerOf({ group, name }: Value): string | undefined {
  const owner = `\\b(${aliases[group] ?? group})`
  const takes = new RegExp(`${owner}\\.${name}\\b(?! = )|{[^{}]*\\b${name}\\b[^{}]*} = ([\\w.]+\\.)?${owner}$`, 'm')
  const uses = new RegExp(`^(?!uniform ).*\\b${name}\\b`, 'm')
  return readers.find(([path, text]) =>
    path.endsWith('.glsl')
      ? group === 'BUILDING_DEFAULTS' && /\/building\//.test(path) && uses.test(text)
      : takes.test(text),
  )?.[0]
}

test.each(['/src/core/GameConstants.ts', '/src/core/cities/buildingDefaults.ts', '/src/core/cities/types.ts'])(
  '%s marks the values that nothing reads, and no others',
  (path) => {
    const advice = valuesOf(files[path])
      .filter(({ group }) => group in aliases || /^[A-Z_]+$/.test(group))
      .flatMap((value) => {
        const name = `${value.group}.${value.name}`
        const reader = value.isMarked && readerOf(value)
        if (reader) return [`${reader} reads ${name}: take its "unread" away`]
        return value.isMarked || words.has(value.name) ? [] : [`nothing reads ${name}: write "// unread" after it`]
      })
    expect(advice).toEqual([])
  },
)
