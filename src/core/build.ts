export { version as appVersion } from '../../package.json'

declare global {
  interface ImportMetaEnv {
    readonly VITE_BUILD_TYPE?: 'web' | 'desktop' | 'mobile'
  }
}

/** Fixed when the game is built. Whether this very device is a phone is another question: `isMobile()`. */
export const buildType = import.meta.env.VITE_BUILD_TYPE ?? 'web'
