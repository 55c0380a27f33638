import Stats from 'three/addons/libs/stats.module.js'

/** Shows the frame rate in a panel above the page. */
export class StatsManager {
  stats: Stats | null = null

  initialize(): Stats {
    this.stats ??= new Stats()
    this.stats.showPanel(0) // frames per second
    document.body.append(this.stats.dom)
    return this.stats
  }

  begin(): void {
    this.stats?.begin()
  }

  end(): void {
    this.stats?.end()
  }

  dispose(): void {
    this.stats?.dom.remove()
    this.stats = null
  }
}
