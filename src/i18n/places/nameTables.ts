import { shallowReactive } from 'vue'

/** Names by reference, such as "way/204068874" or "custom/The Pigeon". */
type Names = Readonly<Record<string, string>>
type Files = Record<string, () => Promise<Names>>

/** Place names in several languages. Each language has a file that is loaded when it is first used. */
export class NameTables {
  /** Loaded names by language. Reactive, so that screens are updated when a file has loaded. */
  private readonly tables = shallowReactive(new Map<string, Names>())
  private readonly loading = new Map<string, Promise<void>>()

  constructor(
    private readonly folder: string,
    private readonly files: Files,
  ) {}

  /** Loads a language. Never rejects: if the file is missing or broken, there are no names until the next page load. */
  load(locale: string): Promise<void> {
    const started = this.loading.get(locale) ?? this.read(locale)
    this.loading.set(locale, started)
    return started
  }

  /** Name of a reference. References may come from other players, so members of `Object.prototype` don't count. */
  name(locale: string, reference: string): string | undefined {
    const names = this.tables.get(locale)
    return names && Object.hasOwn(names, reference) ? names[reference] : undefined
  }

  private async read(locale: string): Promise<void> {
    const names = await this.files[`./${this.folder}/${locale}.json`]?.().catch(() => undefined)
    if (names) this.tables.set(locale, names)
  }
}

const landmarks = import.meta.glob<Names>('./landmarks/*.json', { import: 'default' })
const areas = import.meta.glob<Names>('./areas/*.json', { import: 'default' })

export const landmarkNames = new NameTables('landmarks', landmarks)
export const areaNames = new NameTables('areas', areas)

/** Languages whose readers get English names of areas where their own are missing. Asian ones get the map's names. */
const englishAreas = new Set(['en', 'fr', 'de', 'es', 'pt-BR', 'ru'])
export const readsEnglishAreas = (locale: string): boolean => englishAreas.has(locale)

export async function ensureNameTables(locale: string): Promise<void> {
  const english = readsEnglishAreas(locale) ? [areaNames.load('en')] : []
  await Promise.all([landmarkNames.load(locale), landmarkNames.load('en'), areaNames.load(locale), ...english])
}
