import { loadBird } from './bird'
import { FlightYard } from './FlightYard'
import { shootFilm } from './film'

/**
 * `/flight.html` shows the player's bird over a town of boxes, controlled by any input device. `/flight.html?film=roll`
 * shows a strip of pictures of one manoeuvre, enlarged by `&zoom=3`.
 */
const query = new URLSearchParams(location.search)
const film = query.get('film')
const yard = new FlightYard(await loadBird())
yard.camera.zoom = Number(query.get('zoom') ?? 1)

if (film) {
  shootFilm(yard, film)
} else {
  const readout = document.body.appendChild(document.createElement('pre'))
  yard.resize(innerWidth, innerHeight)
  addEventListener('resize', () => yard.resize(innerWidth, innerHeight))
  let last = performance.now()
  yard.renderer.setAnimationLoop(() => {
    const now = performance.now()
    yard.step(Math.min((now - last) / 1000, 0.05))
    last = now
    yard.draw()
    readout.textContent = yard.describe()
  })
}
Object.assign(window, { yard })
