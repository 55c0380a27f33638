// Stands in for the native side of the phone app, so that the page behaves as it does in the app. The development
// server answers the calls.

interface Announcement {
  event: string
  data: unknown
}

const platform = new URLSearchParams(location.search).has('ios') ? 'ios' : 'android'

/** Methods of each plugin that the native side answers. */
const calls = {
  Filesystem: ['stat', 'readFile', 'writeFile', 'deleteFile', 'mkdir', 'rmdir', 'rename', 'getUri'],
  FileTransfer: ['downloadFile'],
  CapacitorDownloader: ['download', 'stop'],
  Haptics: ['impact', 'notification'],
  KeepAwake: ['keepAwake', 'allowSleep'],
  StatusBar: ['setOverlaysWebView', 'setBackgroundColor'],
  App: ['minimizeApp'],
}

const listeners = new Map<string, { event: string; callback(data: unknown): void }>()

new EventSource('/_phone/events').onmessage = ({ data: text }) => {
  const { event, data } = JSON.parse(text) as Announcement
  for (const listener of listeners.values()) if (listener.event === event) listener.callback(data)
}

async function nativePromise(plugin: string, method: string, options: object = {}): Promise<unknown> {
  if (method === 'removeListener') return listeners.delete((options as { callbackId: string }).callbackId)
  const answer = await fetch(`/_phone/${plugin}/${method}`, { method: 'POST', body: JSON.stringify(options) })
  const { result, error } = await answer.json()
  if (error) throw new Error(error)
  return result
}

/** Adds a listener to the events of a plugin. No other native call has a callback. */
function nativeCallback(_plugin: string, _method: string, { eventName }: { eventName: string }, callback: () => void) {
  const callbackId = crypto.randomUUID()
  listeners.set(callbackId, { event: eventName, callback })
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
