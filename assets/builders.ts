/** All builders: a name, and the module that exports the `builder`. */
export const builders: Record<string, string> = {
  audio: 'assets/audio/index.ts',
  packages: 'assets/packages/index.ts',
  fonts: 'assets/fonts/index.ts',
  pictures: 'assets/pictures/index.ts',
  models: 'assets/models/index.ts',
  cities: 'assets/cities/index.ts',
  landmarks: 'assets/landmarks/index.ts',
}
