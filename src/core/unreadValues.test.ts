import { expect, test } from 'vitest'

// The tuning console shows every value and tests choose their own: neither counts as a reader.
const files = import.meta.glob<string>(['/src/**/*.{ts,vue,glsl}', '!/src/**/*.test.ts', '!/src/tools/**'], {
  eager: true,
  query: '?raw',
  import: 'default',
})
const code = Object.entries(files).filter(([path]) => !/\.glsl$|GameConstants|core\/cities/.test(path))
const shaders = Object.entries(files).filter(([path]) => path.endsWith('.glsl'))
/** Without what is only declared there. */
const usedInShaders = new Set(shaders.flatMap(([, glsl]) => glsl.replace(/^uniform .*|\/\/.*/gm, '').match(/\w+/g)))

/** What other files call a group. Those of the game's constants keep their names. */
const aliases: Record<string, string> = {
  BUILDING_DEFAULTS: 'building|uniforms',
  BuildingLook: 'building',
  TreeLook: 'tree|getTreeConfig',
  RoadLook: 'road|getRoadConfig',
  WaterLook: 'water|getWaterConfig',
  GrassLook: 'grass|getGrassConfig',
  TerrainLook: 'terrain|getTerrainConfig',
}
/** These go to their shaders whole, each value under its own name. */
const handedToShaders = ['BUILDING_DEFAULTS', 'TerrainLook']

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

/** A file that names the group, and takes the value out of something or goes through the whole group. */
function readerOf({ group, name }: Value): string | undefined {
  const isHanded = handedToShaders.includes(group)
  if (isHanded && usedInShaders.has(name)) return 'a shader'
  const groupName = `\\b(${group}|${aliases[group] ?? group})\\b`
  const names = new RegExp(groupName)
  const takes = new RegExp(`\\.${name}\\b(?!(\\.value)? = )|{[^{}]*\\b${name}\\b[^{}]*} ?[=:]`)
  const goesThrough = new RegExp(`(Object\\.\\w+\\(|\\.{3})(\\w+\\.)+${groupName}(?!\\.)`)
  const reads = (text: string) =>
    (names.test(text) && takes.test(text) && isOfUse(name, text)) || (!isHanded && goesThrough.test(text))
  return code.find(([, text]) => reads(text))?.[0]
}

/** A material only hands values on. One that its shader has no use for, under this name or another, is not read. */
function isOfUse(name: string, text: string): boolean {
  if (!text.includes('uniformsFrom(')) return true
  const renamed = text.matchAll(new RegExp(`(\\w+): (\\w+\\.)*${name}\\b`, 'g'))
  return [name, ...Array.from(renamed, ([, uniform]) => uniform)].some((uniform) => usedInShaders.has(uniform))
}

test.each(['/src/core/GameConstants.ts', '/src/core/cities/buildingDefaults.ts', '/src/core/cities/types.ts'])(
  '%s marks the values that nothing reads, and no others',
  (path) => {
    const advice = valuesOf(files[path])
      .filter(({ group }) => group in aliases || /^[A-Z_]+$/.test(group))
      .flatMap((value) => {
        const name = `${value.group}.${value.name}`
        const reader = readerOf(value)
        if (reader && value.isMarked) return [`${reader} reads ${name}: take its "unread" away`]
        return reader || value.isMarked ? [] : [`nothing reads ${name}: write "// unread" after it`]
      })
    expect(advice).toEqual([])
  },
)
