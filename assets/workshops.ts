/** Everything that can be made: a name, and the module that exports its `workshop`. */
export const workshops: Record<string, string> = {
  audio: 'assets/audio/index.ts',
  packages: 'assets/packages/index.ts',
  fonts: 'assets/fonts/index.ts',
  pictures: 'assets/pictures/index.ts',
  models: 'assets/models/index.ts',
  cities: 'assets/cities/index.ts',
  landmarks: 'assets/landmarks/index.ts',
}
