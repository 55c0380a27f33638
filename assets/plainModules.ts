import { join } from 'node:path'
import { build, type Rolldown } from 'vite'

/** A module in plain JavaScript. Nothing is left in it that nobody uses: no type, no comment, no idle function. */
export interface PlainModule {
  /** Where it lay below the project's root, now ending in ".mjs". */
  file: string
  code: string
  /** Files of the others that it needs, and packages. */
  imports: string[]
}

/** A TypeScript module and all that it imports from this project, itself first. Node runs them as they are. */
export async function plainModules(entry: string, root: string): Promise<PlainModule[]> {
  const { output } = (await build({
    root,
    configFile: false,
    envDir: false,
    publicDir: false,
    logLevel: 'error',
    resolve: { alias: { '@': join(root, 'src') } },
    build: {
      ssr: join(root, entry),
      write: false,
      rolldownOptions: {
        output: {
          preserveModules: true,
          preserveModulesRoot: root,
          entryFileNames: '[name].mjs',
          comments: false,
        },
      },
    },
  })) as Rolldown.RolldownOutput
  return output
    .filter((part) => part.type === 'chunk')
    .sort((a, b) => Number(b.isEntry) - Number(a.isEntry))
    .map(({ fileName, code, imports }) => ({ file: fileName, code, imports }))
}
