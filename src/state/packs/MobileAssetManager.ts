import { cityManager } from '@/core/CityManager'
import type { CityId } from '@/core/cities/types'
import { CITY_PACK_BASE_URL } from '@/core/cityCatalogue'
import type { PhoneBridge } from '@/host/phoneBridge'
import type { InstallState } from '../state'
import type { GameStore } from '../store'
import { downloadAndroid } from './downloadAndroid'
import { downloadIos } from './downloadIos'
import { formatSize, getCitySize, type PackFile, type PackManifest, readManifest } from './manifest'
import { PackDownload } from './PackDownload'
import { PackFolder } from './PackFolder'
import { CITY_PACK_FOLDERS, type PackCityId } from './packFolders'
import { checkStorageAvailable } from './phoneStorage'

const MANIFEST_TIMEOUT_MS = 15_000

/** A download of a city's files into a folder. */
interface Filling {
  city: CityId
  folder: PackFolder
  manifest: PackManifest
  /** Files that are still missing. */
  due: readonly PackFile[]
  cancelled: AbortSignal
}

/**
 * Downloads, updates and deletes the cities of a phone. A city can be played only when all its files have been
 * downloaded, and an update keeps the old files until the new ones are complete. The store has the progress.
 */
export class MobileAssetManager {
  #store!: GameStore
  #phone!: PhoneBridge
  /** Folders of the cities on the content server. */
  #serverFolders = new Map<CityId, string>()
  /** Addresses from which the page loads installed cities. */
  readonly _webViewPaths = new Map<string, string>()
  /** Running operation of each city, as the controller that cancels it. There is never more than one per city. */
  readonly _busy = new Map<CityId, AbortController>()

  /** Finds the installed cities, and leads the game to their files. */
  async initialize(store: GameStore, phone: PhoneBridge): Promise<void> {
    this.#store = store
    this.#phone = phone
    this.#serverFolders = new Map(Object.entries(CITY_PACK_FOLDERS) as [PackCityId, string][])
    if (phone.platform === 'ios') this.#serverFolders.delete('london') // part of the iPhone app
    await Promise.all([...this.#serverFolders.keys()].map((city) => this._scanCity(city)))
    cityManager._mobileAssetResolver = (city, kind) => {
      const folder = this._webViewPaths.get(city)
      return folder && kind !== 'maps' ? `${folder}/${kind}/` : null // maps are part of the app
    }
  }

  downloadCity(city: CityId): Promise<void> {
    return this.withCityLock(city, async (cancelled) => {
      this.#show(city, 'downloading', 0)
      await this.#updateOf(city).delete()
      const manifest = await this.#awaitManifest(city, cancelled)
      if (!manifest) return
      const folder = this.#folderOf(city)
      const due = await folder.findMissing(manifest)
      await needRoom(getCitySize({ files: due }), manifest)
      await this.#fill({ city, folder, manifest, due, cancelled })
    })
  }

  /** Downloads a new version. If the phone has room for both, the old one stays until the new one is complete. */
  updateCity(city: CityId): Promise<void> {
    return this.withCityLock(city, async (cancelled) => {
      this.#show(city, 'downloading', 0)
      const manifest = await this.#awaitManifest(city, cancelled)
      if (!manifest) return
      const [old, update] = [this.#folderOf(city), this.#updateOf(city)]
      const due = await update.findMissing(manifest)
      if (await checkStorageAvailable(getCitySize({ files: due }))) {
        const isWhole = await this.#fill({ city, folder: update, manifest, due, cancelled })
        if (isWhole) await update.takePlaceOf(old)
        return
      }
      await needRoom(getCitySize(manifest) - getCitySize(await old.getManifest()), manifest)
      if (cancelled.aborted) return
      await update.delete()
      await old.delete()
      await this.#fill({ city, folder: old, manifest, due: manifest.files, cancelled })
    })
  }

  /** Cancels a download or update. Downloaded files stay, and the next download continues from there. */
  cancelDownload(city: CityId): void {
    if (this.#store.cityInstallState[city] === 'downloading') this._busy.get(city)?.abort()
  }

  deleteCity(city: CityId): Promise<void> {
    return this.withCityLock(city, async () => {
      this.#show(city, 'not_installed', 0) // so that nobody starts a game there
      try {
        await this.#updateOf(city).delete()
        await this.#folderOf(city).delete()
      } catch (error) {
        console.warn(`MobileAssetManager: failed to delete ${city}`, error)
        throw error
      }
    })
  }

  async fetchRemoteManifest(city: CityId): Promise<PackManifest> {
    const signal = AbortSignal.timeout(MANIFEST_TIMEOUT_MS)
    const answer = await fetch(`${this.#serverOf(city)}/manifest.json`, { cache: 'no-store', signal })
    if (!answer.ok) throw new Error(`Failed to fetch manifest for ${city}: ${answer.status}`)
    return readManifest(await answer.json())
  }

  /** Fetches the manifest; null if the player cancels meanwhile. */
  #awaitManifest(city: CityId, cancelled: AbortSignal): Promise<PackManifest | null> {
    const end = new Promise<null>((resolve) => {
      if (cancelled.aborted) resolve(null)
      cancelled.addEventListener('abort', () => resolve(null))
    })
    return Promise.race([end, this.fetchRemoteManifest(city)])
  }

  async checkCityUpdate(city: CityId, manifest: PackManifest): Promise<boolean> {
    if (this.#store.cityInstallState[city] !== 'installed') return false
    const installed = await this.#folderOf(city).getInstalledVersion()
    const available = installed !== null && installed !== manifest.version
    this.#store.setCityUpdateAvailable({ cityKey: city, available, sizeLabel: formatSize(getCitySize(manifest)) })
    return available
  }

  /** Runs an operation on a city, one at a time. Afterwards the state of the city is read from the phone's files. */
  async withCityLock<Result>(city: CityId, operation: (cancelled: AbortSignal) => Promise<Result>): Promise<Result> {
    this.#serverOf(city)
    if (this._busy.has(city)) throw new Error(`An operation is already in progress for ${city}`)
    const cancel = new AbortController()
    this._busy.set(city, cancel)
    try {
      return await operation(cancel.signal)
    } finally {
      await this.#settle(city)
      this._busy.delete(city)
    }
  }

  /** Reads the state of a city. If the app was closed when all files had arrived, completes the download or update. */
  async _scanCity(city: CityId): Promise<void> {
    const [folder, update] = [this.#folderOf(city), this.#updateOf(city)]
    try {
      if (await update.isWhole()) await update.takePlaceOf(folder)
      const manifest = (await folder.isWhole()) ? null : await folder.getManifest()
      if (manifest && !(await folder.findMissing(manifest)).length) await folder.complete(manifest)
    } catch (error) {
      console.warn(`MobileAssetManager: ${city} stays as it is`, error)
    }
    await this.#settle(city)
  }

  /** Downloads the missing files into a folder. False if the player has cancelled. */
  async #fill({ city, folder, manifest, due, cancelled }: Filling): Promise<boolean> {
    if (cancelled.aborted) return false
    await folder.prepareFor(manifest)
    const { files, downloader, platform } = this.#phone
    const totalBytes = getCitySize(manifest)
    const download = new PackDownload({
      city,
      folder,
      files,
      totalBytes,
      doneBytes: totalBytes - getCitySize({ files: due }),
      cancelled,
      addressOf: ({ path }: PackFile) => `${this.#serverOf(city)}/${path}?v=${encodeURIComponent(manifest.version)}`,
      onProgress: (progress) => this.#store.setCityDownloadProgress({ cityKey: city, progress }),
    })
    download.report()
    const largestFirst = due.toSorted((a, b) => b.size - a.size)
    if (platform === 'ios') await downloadIos(download, largestFirst)
    else await downloadAndroid(download, largestFirst, downloader)
    if (cancelled.aborted) return false
    await folder.complete(manifest)
    this.#store.setCityUpdateAvailable({ cityKey: city, available: false })
    return true
  }

  async #settle(city: CityId): Promise<void> {
    const folder = this.#folderOf(city)
    const isInstalled = await folder.isWhole()
    if (isInstalled) await this._cacheWebViewPath(city, folder)
    else {
      this._webViewPaths.delete(city)
      this.#store.setCityUpdateAvailable({ cityKey: city, available: false })
    }
    this.#show(city, isInstalled ? 'installed' : 'not_installed', isInstalled ? 1 : 0)
  }

  async _cacheWebViewPath(city: CityId, { path }: PackFolder): Promise<void> {
    try {
      this._webViewPaths.set(city, await this.#phone.files.address(path))
    } catch (error) {
      console.warn(`MobileAssetManager: failed to get webview path for ${city}`, error)
    }
  }

  #show(cityKey: CityId, status: InstallState, progress: number): void {
    this.#store.setCityDownloadProgress({ cityKey, progress })
    this.#store.setCityInstallState({ cityKey, status })
  }

  #folderOf(city: CityId): PackFolder {
    return new PackFolder(this.#phone.files, `dunmerrow_cities/${city}`)
  }

  /** Folder in which an update stays until it is complete. */
  #updateOf(city: CityId): PackFolder {
    return new PackFolder(this.#phone.files, `dunmerrow_cities/${city}.next`)
  }

  #serverOf(city: CityId): string {
    const folder = this.#serverFolders.get(city)
    if (!folder) throw new Error(`Unknown city: ${city}`)
    return `${CITY_PACK_BASE_URL}/${folder}`
  }
}

async function needRoom(bytes: number, manifest: PackManifest): Promise<void> {
  if (await checkStorageAvailable(bytes)) return
  throw new Error(`Not enough storage. ${formatSize(getCitySize(manifest))} required.`)
}

export const mobileAssetManager = new MobileAssetManager()
