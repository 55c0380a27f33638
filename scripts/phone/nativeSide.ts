import { createWriteStream } from 'node:fs'
import { mkdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { dirname, join, sep } from 'node:path'
import { Readable } from 'node:stream'
import { json } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import sirv from 'sirv'
import type { Plugin } from 'vite'

/** Options of a plugin's call. */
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
 * What an app's native side does for its page, over real files: `home` has one folder for each directory of the phone.
 * The page calls at "/_phone/Filesystem/stat", hears at "/_phone/events", and reads files below "/_files/".
 */
export function nativeSide(home: string): Plugin {
  const listeners = new Set<ServerResponse>()
  const downloads = new Map<string, AbortController>()
  /** Any page in the developer's browser can call: none gets beyond the phone. */
  const place = (directory: string, path: string) => {
    const file = join(home, directory.toLowerCase(), path)
    if (!file.startsWith(home + sep)) throw new Error(`${path} is not on the phone`)
    return file
  }
  const tell = (event: string, data: object) => {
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
    tell('downloadProgress', { id, progress: 0 })
    try {
      await fetchFile(url, place('external', destination), stop.signal)
      tell('downloadCompleted', { id })
    } catch (error) {
      if (!stop.signal.aborted) tell('downloadFailed', { id, error: String(error) })
    }
  }

  const plugins: Record<string, Record<string, (call: Call) => unknown>> = {
    Filesystem: {
      stat: async ({ directory, path }) => ({ size: (await stat(place(directory, path))).size }),
      readFile: async ({ directory, path }) => ({ data: await readFile(place(directory, path), 'utf8') }),
      writeFile: ({ directory, path, data }) => writeFile(place(directory, path), data),
      deleteFile: ({ directory, path }) => rm(place(directory, path)),
      mkdir: ({ directory, path }) => mkdir(place(directory, path), { recursive: true }),
      rmdir: ({ directory, path }) => rm(place(directory, path), { recursive: true }),
      rename: ({ directory, from, to }) => rename(place(directory, from), place(directory, to)),
      getUri: ({ directory, path }) => ({ uri: `file:///${directory.toLowerCase()}/${path}` }),
    },
    FileTransfer: {
      downloadFile: ({ url, path }) => fetchFile(url, place('', path.replace('file:///', ''))),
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
