import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { openBrowser } from './browser'
import { load, projectRoot } from './load.mjs'
import { serveSource } from './site'

/** Tools for a bench module, which has `export default async function (bench: Bench) { … }`. */
export interface Bench {
  /** Whether to run measurements that take over a minute too. */
  readonly long: boolean
  /**
   * Runs `work` several times, and prints the median, the 99th percentile and the worst time, in ms. `aim` is the time
   * to stay under.
   */
  time(what: string, work: () => unknown, options?: { runs?: number; aim?: number }): Promise<void>
  /** Prints the same figures for times that the caller has measured, in ms. */
  times(what: string, samples: readonly number[], aim?: number): void
  /** Prints a figure that does not depend on how busy the machine is, such as draw calls, bytes or triangles. */
  count(what: string, value: number | string, unit?: string): void
  /** Opens the game at this address, in a small window of a real browser. */
  open(address: string): Promise<Page>
}

const help = `npm run bench                 every bench that takes less than a minute
npm run bench -- --long       all of them, whole
npm run bench -- procgen      only bench/procgen.bench.ts`

export default async function main(words: string[]): Promise<number> {
  if (words.includes('--help')) {
    console.log(help)
    return 0
  }
  const wanted = words.filter((word) => word !== '--long')
  const files = (await readdir(join(projectRoot, 'bench'))).filter((name) => name.endsWith('.bench.ts')).sort()
  const names = files.map((file) => file.replace('.bench.ts', ''))
  const unknown = wanted.filter((name) => !names.includes(name))
  if (unknown.length) {
    console.error(`No bench is called ${unknown.join(' or ')}. There are ${names.join(', ')}.`)
    return 1
  }
  const closing: (() => Promise<void>)[] = []
  let opening: Promise<(address: string) => Promise<Page>> | undefined

  const start = async () => {
    const [site, browser] = await Promise.all([serveSource(), openBrowser()])
    closing.push(() => browser.close(), site.close)
    return async (address: string) => {
      const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
      await page.goto(site.address + address)
      return page
    }
  }
  const bench: Bench = {
    long: words.includes('--long'),
    async time(what, work, { runs = 20, aim } = {}) {
      const samples: number[] = []
      for (let run = 0; run < runs; run++) {
        const from = performance.now()
        await work()
        samples.push(performance.now() - from)
      }
      bench.times(what, samples, aim)
    },
    times(what, samples, aim) {
      const sorted = [...samples].sort((a, b) => a - b)
      const at = (share: number) => sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))].toFixed(3)
      const figures = `median ${at(0.5)}  99 % ${at(0.99)}  worst ${at(1)} ms`
      console.log(`  ${what.padEnd(44)} ${figures}${aim ? `  (aim: under ${aim})` : ''}`)
    },
    count: (what, value, unit = '') => console.log(`  ${what.padEnd(44)} ${value} ${unit}`),
    async open(address) {
      opening ??= start()
      return (await opening)(address)
    },
  }
  try {
    for (const name of names) {
      if (wanted.length && !wanted.includes(name)) continue
      console.log(name)
      const { default: run } = await load<{ default(bench: Bench): Promise<void> }>(`bench/${name}.bench.ts`)
      await run(bench)
    }
  } finally {
    for (const close of closing) await close()
  }
  return 0
}
