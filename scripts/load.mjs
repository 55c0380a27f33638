// Loads the TypeScript modules that run outside the browser, since Node 20 reads only JavaScript.

import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

export const projectRoot = fileURLToPath(new URL('..', import.meta.url))

// Replaces imported style sheets by empty modules, since Node has no page to style.
const noStyles = {
  name: 'no-styles',
  enforce: 'pre',
  resolveId: (id) => (/\.css(\?|$)/.test(id) ? '\0no-styles' : null),
  load: (id) => (id === '\0no-styles' ? '' : null),
}

/** Loads a TypeScript module of this project in Node, with the aliases and `import.meta.env` of the page. */
export async function load(file, root = projectRoot) {
  const { module } = await runnerImport(join(root, file), {
    root,
    configFile: false,
    logLevel: 'error',
    plugins: [noStyles],
    resolve: { alias: { '@': join(root, 'src') } },
  })
  return module
}
