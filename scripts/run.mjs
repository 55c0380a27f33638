// node scripts/run.mjs scripts/look.ts …: calls the module's default export with the remaining arguments, and exits
// with the code that it returns.
import { load } from './load.mjs'

const { default: run } = await load(process.argv[2])
try {
  process.exit((await run(process.argv.slice(3))) ?? 0)
} catch (error) {
  console.error(error?.stack ?? error)
  process.exit(1)
}
