import { join } from 'node:path'
import { build, type Rolldown } from 'vite'

/** A module in plain JavaScript, without types, comments and unused code. */
export interface PlainModule {
  /** Path below the project's root, now ending in ".mjs". */
  file: string
  code: string
  /** What it imports: the `file` of other modules, and names of packages. */
  imports: string[]
}

/**
 * Compiles a TypeScript module, and all that it imports from this project, so that Node can run them. The module itself
 * comes first.
 */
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
