import { Capacitor } from '@capacitor/core'

// Each plugin is loaded when it is first used, so only on phones. This file can then be imported outside a page too.

interface Listener {
  remove(): Promise<void>
}

export interface PhoneBridge {
  readonly platform: 'ios' | 'android'
  readonly files: PhoneFiles
  readonly downloader: PhoneDownloader

  heavyImpact(): Promise<void>
  notifySuccess(): Promise<void>

  keepAwake(): Promise<void>
  allowSleep(): Promise<void>

  /** Lets the game draw beneath a see-through status bar. */
  clearStatusBar(): Promise<void>
  /** Calls `handler` when the back button is pressed, which only Android has. */
  onBackButton(handler: () => void): Promise<Listener>
  minimizeApp(): Promise<void>
}

/**
 * Files that stay on the phone when the app ends. Paths are relative to the app's private folder on iOS, and to its
 * external files folder on Android. Every call rejects when it fails.
 */
export interface PhoneFiles {
  /** Size of a file in bytes. Rejects when there is no such file or folder. */
  size(path: string): Promise<number>
  readText(path: string): Promise<string>
  writeText(path: string, text: string): Promise<void>
  deleteFile(path: string): Promise<void>
  /** Makes a folder, and its parents where they are missing. */
  makeFolder(path: string): Promise<void>
  /** Deletes a folder and all that is in it. */
  deleteFolder(path: string): Promise<void>
  /** Renames a folder. There must be nothing at `to` yet. */
  renameFolder(from: string, to: string): Promise<void>
  /** URL at which the page can fetch a file or folder. */
  address(path: string): Promise<string>
  /** Downloads a file, and resolves when it is written. Timeouts are in milliseconds. */
  download(from: { url: string; connectTimeout?: number; readTimeout: number }, path: string): Promise<void>
}

/**
 * Android's own downloader. It loads several files at once, even while the app sleeps. Paths are as in `PhoneFiles`.
 */
export interface PhoneDownloader {
  /** Resolves when the download has started. */
  start(id: string, url: string, path: string): Promise<void>
  stop(id: string): Promise<void>
  /** Reports on all downloads. `progress` is a fraction or a percentage, depending on the phone. */
  listen(handlers: {
    progress(id: string, progress: number): void
    completed(id: string): void
    failed(id: string, error: string): void
  }): Promise<Listener>
}

const platform = () => Capacitor.getPlatform() as PhoneBridge['platform']

async function storage() {
  const { Directory, Encoding, Filesystem } = await import('@capacitor/filesystem')
  const directory = platform() === 'ios' ? Directory.Data : Directory.External
  return { Filesystem, directory, encoding: Encoding.UTF8 }
}

const files: PhoneFiles = {
  async size(path) {
    const { Filesystem, directory } = await storage()
    return (await Filesystem.stat({ path, directory })).size
  },
  async readText(path) {
    const { Filesystem, directory, encoding } = await storage()
    return (await Filesystem.readFile({ path, directory, encoding })).data as string
  },
  async writeText(path, data) {
    const { Filesystem, directory, encoding } = await storage()
    await Filesystem.writeFile({ path, directory, encoding, data })
  },
  async deleteFile(path) {
    const { Filesystem, directory } = await storage()
    await Filesystem.deleteFile({ path, directory })
  },
  async makeFolder(path) {
    const { Filesystem, directory } = await storage()
    await Filesystem.mkdir({ path, directory, recursive: true })
  },
  async deleteFolder(path) {
    const { Filesystem, directory } = await storage()
    await Filesystem.rmdir({ path, directory, recursive: true })
  },
  async renameFolder(from, to) {
    const { Filesystem, directory } = await storage()
    await Filesystem.rename({ from, to, directory, toDirectory: directory })
  },
  async address(path) {
    const { Filesystem, directory } = await storage()
    return Capacitor.convertFileSrc((await Filesystem.getUri({ path, directory })).uri)
  },
  async download(from, path) {
    const { Filesystem, directory } = await storage()
    const { FileTransfer } = await import('@capacitor/file-transfer')
    await FileTransfer.downloadFile({ ...from, path: (await Filesystem.getUri({ path, directory })).uri })
  },
}

const downloader: PhoneDownloader = {
  async start(id, url, destination) {
    const { CapacitorDownloader } = await import('@capgo/capacitor-downloader')
    await CapacitorDownloader.download({ id, url, destination, network: 'cellular', priority: 'normal' })
  },
  async stop(id) {
    const { CapacitorDownloader } = await import('@capgo/capacitor-downloader')
    await CapacitorDownloader.stop({ id })
  },
  async listen({ progress, completed, failed }) {
    const { CapacitorDownloader } = await import('@capgo/capacitor-downloader')
    const listeners = await Promise.all([
      CapacitorDownloader.addListener('downloadProgress', (event) => progress(event.id, event.progress)),
      CapacitorDownloader.addListener('downloadCompleted', (event) => completed(event.id)),
      CapacitorDownloader.addListener('downloadFailed', (event) => failed(event.id, event.error)),
    ])
    return {
      async remove() {
        await Promise.all(listeners.map((listener) => listener.remove()))
      },
    }
  },
}

const phone: PhoneBridge = {
  get platform() {
    return platform()
  },
  files,
  downloader,
  async heavyImpact() {
    const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
    await Haptics.impact({ style: ImpactStyle.Heavy })
  },
  async notifySuccess() {
    const { Haptics, NotificationType } = await import('@capacitor/haptics')
    await Haptics.notification({ type: NotificationType.Success })
  },
  async keepAwake() {
    const { KeepAwake } = await import('@capacitor-community/keep-awake')
    await KeepAwake.keepAwake()
  },
  async allowSleep() {
    const { KeepAwake } = await import('@capacitor-community/keep-awake')
    await KeepAwake.allowSleep()
  },
  async clearStatusBar() {
    const { StatusBar } = await import('@capacitor/status-bar')
    await StatusBar.setOverlaysWebView({ overlay: true })
    await StatusBar.setBackgroundColor({ color: '#00000000' })
  },
  async onBackButton(handler) {
    const { App } = await import('@capacitor/app')
    return App.addListener('backButton', handler)
  },
  async minimizeApp() {
    const { App } = await import('@capacitor/app')
    await App.minimizeApp()
  },
}

/** Functions of the phone that the game runs on, or null in a browser and on the desktop. */
export const phoneBridge = (): PhoneBridge | null => (Capacitor.isNativePlatform() ? phone : null)
