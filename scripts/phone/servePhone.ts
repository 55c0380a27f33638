import { type Site, serveSource } from '../site'
import { nativeSide } from './nativeSide'

/**
 * Serves the game as a phone app at "/phone.html". `home` is the folder for the files on the phone, `packs` the address
 * from which it downloads cities.
 */
export const servePhone = (home: string, packs: string): Promise<Site> =>
  serveSource({
    cacheDir: 'node_modules/.vite/phone', // apart from servers with other plugins
    define: {
      'import.meta.env.VITE_BUILD_TYPE': JSON.stringify('mobile'),
      'import.meta.env.VITE_CITY_PACKS': JSON.stringify(packs),
    },
    plugins: [nativeSide(home)],
  })
