export { version as appVersion } from '../../package.json'

declare global {
  interface ImportMetaEnv {
    readonly VITE_BUILD_TYPE?: 'web' | 'desktop' | 'mobile'
  }
}

/** The kind of build, which doesn't depend on the device. `isMobile()` says whether the game runs on a phone. */
export const buildType = import.meta.env.VITE_BUILD_TYPE ?? 'web'
