import { shallowReactive } from 'vue'

/** By reference: "way/204068874", or "custom/The Pigeon". */
type Names = Readonly<Record<string, string>>
type Files = Record<string, () => Promise<Names>>

/** Place names in several languages, each a file that is read when the language is first used. */
export class NameTables {
  /** A screen that shows a name is drawn anew when the table of its language has come. */
  private readonly tables = shallowReactive(new Map<string, Names>())
  private readonly loading = new Map<string, Promise<void>>()

  constructor(
    private readonly folder: string,
    private readonly files: Files,
  ) {}

  /** Never fails. A language without a file, or with a broken one, has no names until the page is opened again. */
  load(locale: string): Promise<void> {
    const started = this.loading.get(locale) ?? this.read(locale)
    this.loading.set(locale, started)
    return started
  }

  /** References also come from other players: only the table's own entries count. */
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

/** Their readers want area names in Latin script where the map has none. */
const englishAreas = new Set(['en', 'fr', 'de', 'es', 'pt-BR', 'ru'])
export const readsEnglishAreas = (locale: string): boolean => englishAreas.has(locale)

export async function ensureNameTables(locale: string): Promise<void> {
  const english = readsEnglishAreas(locale) ? [areaNames.load('en')] : []
  await Promise.all([landmarkNames.load(locale), landmarkNames.load('en'), areaNames.load(locale), ...english])
}
