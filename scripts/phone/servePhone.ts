import { type Site, serveSource } from '../site'
import { nativeSide } from './nativeSide'

/** The phone's app at "/phone.html", with its files in `home`. It downloads cities from `packs`. */
export const servePhone = (home: string, packs: string): Promise<Site> =>
  serveSource({
    cacheDir: 'node_modules/.vite/phone', // it has other plugins
    define: {
      'import.meta.env.VITE_BUILD_TYPE': JSON.stringify('mobile'),
      'import.meta.env.VITE_CITY_PACKS': JSON.stringify(packs),
    },
    plugins: [nativeSide(home)],
  })
