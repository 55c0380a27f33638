// Makes the page believe that it is the app on a phone. What the native side would do, the development server does.

interface Announcement {
  event: string
  data: unknown
}

const platform = new URLSearchParams(location.search).has('ios') ? 'ios' : 'android'

/** The calls of each plugin that the native side answers. */
const calls = {
  Filesystem: ['stat', 'readFile', 'writeFile', 'deleteFile', 'mkdir', 'rmdir', 'rename', 'getUri'],
  FileTransfer: ['downloadFile'],
  CapacitorDownloader: ['download', 'stop'],
  Haptics: ['impact', 'notification'],
  KeepAwake: ['keepAwake', 'allowSleep'],
  StatusBar: ['setOverlaysWebView', 'setBackgroundColor'],
  App: ['minimizeApp'],
}

const listeners = new Map<string, { event: string; hear(data: unknown): void }>()

new EventSource('/_phone/events').onmessage = ({ data: text }) => {
  const { event, data } = JSON.parse(text) as Announcement
  for (const listener of listeners.values()) if (listener.event === event) listener.hear(data)
}

async function nativePromise(plugin: string, method: string, options: object = {}): Promise<unknown> {
  if (method === 'removeListener') return listeners.delete((options as { callbackId: string }).callbackId)
  const answer = await fetch(`/_phone/${plugin}/${method}`, { method: 'POST', body: JSON.stringify(options) })
  const { result, error } = await answer.json()
  if (error) throw new Error(error)
  return result
}

/** Only listeners are called back. */
function nativeCallback(_plugin: string, _method: string, { eventName }: { eventName: string }, hear: () => void) {
  const callbackId = crypto.randomUUID()
  listeners.set(callbackId, { event: eventName, hear })
  return callbackId
}

const listening = [
  { name: 'addListener', rtype: 'callback' },
  { name: 'removeListener', rtype: 'promise' },
]

Object.assign(window, {
  ...(platform === 'ios' ? { webkit: { messageHandlers: { bridge: {} } } } : { androidBridge: {} }),
  Capacitor: {
    PluginHeaders: Object.entries(calls).map(([name, methods]) => ({
      name,
      methods: [...methods.map((method) => ({ name: method, rtype: 'promise' })), ...listening],
    })),
    nativePromise,
    nativeCallback,
    convertFileSrc: (address: string) => address.replace('file://', `${location.origin}/_files`),
  },
})
