import { CityYard } from './CityYard'

/**
 * /city.html?look=paris&seed=7: a generated city in the colours of a real one, without bird or game.
 * `yard.view({ height: 170, heading: 90 })` draws it from elsewhere and says what that cost.
 */
const query = new URLSearchParams(location.search)
const yard = new CityYard(query.get('look') ?? 'procedural', Number(query.get('seed') ?? 7))
await yard.open()
yard.view({})
Object.assign(window, { yard })
