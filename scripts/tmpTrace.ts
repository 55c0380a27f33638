import { openBrowser } from './browser'
import { serveBuild } from './site'
export default async function () {
  const [site, browser] = await Promise.all([serveBuild(), openBrowser()])
  const page = await browser.newPage({ viewport: { width: 1280, height: 720 } })
  await browser.startTracing(page, {
    categories: ['devtools.timeline', 'toplevel', 'blink.user_timing', 'disabled-by-default-v8.cpu_profiler'],
  })
  await page.goto(site.address)
  await page.waitForSelector('.scene-shown', { timeout: 120_000 })
  await page.evaluate(() => performance.mark('shown'))
  const ev: any[] = JSON.parse((await browser.stopTracing()).toString()).traceEvents
  const shown = ev.find((e) => e.name === 'shown')
  const main = ev.filter((e) => e.tid === shown.tid && e.pid === shown.pid)
  const t0 = Math.min(...main.filter((e) => e.ts).map((e) => e.ts))
  const names = new Map<string, number>()
  for (const e of main) if (e.tdur > 15000) names.set(e.name, (names.get(e.name) ?? 0) + 1)
  console.log([...names].join(' '))
  const tasks = main
    .filter(
      (e) =>
        /^(TimerFire|FunctionCall|FireAnimationFrame|EvaluateScript|RunMicrotasks|v8.run|v8.callFunction|EventDispatch)$/.test(
          e.name,
        ) &&
        e.tdur > 10000 &&
        e.ts < shown.ts,
    )
    .sort((a, b) => b.tdur - a.tdur)
    .slice(0, 24)
  // cpu profile samples
  const profile = ev.find((e) => e.name === 'Profile' && e.tid === shown.tid && e.pid === shown.pid)
  const chunks = ev.filter((e) => e.name === 'ProfileChunk' && e.id === profile.id && e.pid === profile.pid)
  const nodes = new Map<number, any>()
  const samples: [number, number][] = []
  let t = profile.args.data.startTime
  for (const c of chunks) {
    const d = c.args.data
    for (const n of d.cpuProfile?.nodes ?? []) nodes.set(n.id, n)
    ;(d.cpuProfile?.samples ?? []).forEach((s: number, i: number) => {
      t += d.timeDeltas[i]
      samples.push([t, s])
    })
  }
  for (const task of tasks) {
    const count = new Map<string, number>()
    for (const [ts, s] of samples)
      if (ts >= task.ts && ts <= task.ts + task.dur) {
        const seen = new Set<string>()
        for (let n = nodes.get(s); n; n = nodes.get(n.parent)) {
          const f = `${n.callFrame.functionName}@${(n.callFrame.url ?? '').split('/').pop()}`
          if (!seen.has(f)) {
            seen.add(f)
            count.set(f, (count.get(f) ?? 0) + 1)
          }
        }
      }
    const top = [...count]
      .sort((a, b) => b[1] - a[1])
      .slice(0, 9)
      .map(([f, n]) => `${f}:${n}`)
      .join('  ')
    console.log(
      `${task.name} ${((task.ts - t0) / 1000).toFixed(0)}ms cpu ${(task.tdur / 1000).toFixed(0)} wall ${(task.dur / 1000).toFixed(0)} | ${top}`,
    )
  }
  await browser.close()
  await site.close()
}
