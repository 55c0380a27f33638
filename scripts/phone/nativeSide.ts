import { createWriteStream } from 'node:fs'
import { mkdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { dirname, join, sep } from 'node:path'
import { Readable } from 'node:stream'
import { json } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import sirv from 'sirv'
import type { Plugin } from 'vite'

/** Options with which the page calls a plugin. Each method reads only some of them. */
interface Call {
  directory: string
  path: string
  data: string
  from: string
  to: string
  url: string
  id: string
  destination: string
}

/**
 * Vite plugin that stands in for the native side of the phone app. It works on real files: `home` has one folder for
 * each directory of the phone. The page calls plugins at addresses such as "/_phone/Filesystem/stat", gets events from
 * "/_phone/events", and reads files below "/_files/".
 */
export function nativeSide(home: string): Plugin {
  const listeners = new Set<ServerResponse>()
  const downloads = new Map<string, AbortController>()
  /**
   * Path on this machine of a file on the phone. Throws for files outside `home`, since any page in the developer's
   * browser can call the plugins.
   */
  const pathOf = (directory: string, path: string) => {
    const file = join(home, directory.toLowerCase(), path)
    if (!file.startsWith(home + sep)) throw new Error(`${path} is not on the phone`)
    return file
  }
  const sendEvent = (event: string, data: object) => {
    for (const listener of listeners) listener.write(`data: ${JSON.stringify({ event, data })}\n\n`)
  }

  async function fetchFile(url: string, file: string, signal?: AbortSignal): Promise<void> {
    const answer = await fetch(url, { signal })
    if (!answer.ok || !answer.body) throw new Error(`${answer.status} ${url}`)
    await mkdir(dirname(file), { recursive: true })
    await pipeline(Readable.fromWeb(answer.body as never), createWriteStream(file))
  }

  async function downloadInBackground({ id, url, destination }: Call): Promise<void> {
    const stop = new AbortController()
    downloads.set(id, stop)
    sendEvent('downloadProgress', { id, progress: 0 })
    try {
      await fetchFile(url, pathOf('external', destination), stop.signal)
      sendEvent('downloadCompleted', { id })
    } catch (error) {
      if (!stop.signal.aborted) sendEvent('downloadFailed', { id, error: String(error) })
    }
  }

  const plugins: Record<string, Record<string, (call: Call) => unknown>> = {
    Filesystem: {
      stat: async ({ directory, path }) => ({ size: (await stat(pathOf(directory, path))).size }),
      readFile: async ({ directory, path }) => ({ data: await readFile(pathOf(directory, path), 'utf8') }),
      writeFile: ({ directory, path, data }) => writeFile(pathOf(directory, path), data),
      deleteFile: ({ directory, path }) => rm(pathOf(directory, path)),
      mkdir: ({ directory, path }) => mkdir(pathOf(directory, path), { recursive: true }),
      rmdir: ({ directory, path }) => rm(pathOf(directory, path), { recursive: true }),
      rename: ({ directory, from, to }) => rename(pathOf(directory, from), pathOf(directory, to)),
      getUri: ({ directory, path }) => ({ uri: `file:///${directory.toLowerCase()}/${path}` }),
    },
    FileTransfer: {
      downloadFile: ({ url, path }) => fetchFile(url, pathOf('', path.replace('file:///', ''))),
    },
    CapacitorDownloader: {
      download: (call) => void downloadInBackground(call),
      stop: ({ id }) => downloads.get(id)?.abort(),
    },
  }

  return {
    name: 'phone',
    configureServer({ middlewares }) {
      middlewares.use('/_files', sirv(home, { dev: true, etag: true, dotfiles: true }))
      middlewares.use('/_files', (_request, response) => response.writeHead(404).end())
      middlewares.use('/_phone', async (request, response) => {
        const [, plugin, method] = (request.url ?? '').split('/')
        if (plugin === 'events') {
          response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' }).write('\n')
          listeners.add(response)
          request.on('close', () => listeners.delete(response))
          return
        }
        try {
          const result = await plugins[plugin]?.[method]?.((await json(request)) as Call)
          response.end(JSON.stringify({ result: result ?? {} }))
        } catch (error) {
          response.end(JSON.stringify({ error: String(error) }))
        }
      })
    },
  }
}
