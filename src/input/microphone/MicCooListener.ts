const LOUD = 12 // loudness that counts as a coo: root mean square of the samples, 128 at most
const COOLDOWN_MS = 1500

/** Listens to the microphone and calls back when it hears something loud. */
export class MicCooListener {
  readonly #onLoud: () => void
  #capture: MediaStream | null = null
  #audio: AudioContext | null = null
  #frame = 0
  #lastLoudAt = Number.NEGATIVE_INFINITY
  #active = false
  #stopped = false

  constructor(onLoud: () => void) {
    this.#onLoud = onLoud
  }

  get active(): boolean {
    return this.#active
  }

  /** Opens the microphone. Returns false if there is none, if the player refuses, and if `stop` is called meanwhile. */
  async start(): Promise<boolean> {
    if (this.#active) return true
    this.#stopped = false
    try {
      await this.#open()
    } catch (error) {
      if (!this.#stopped) console.warn('[MicCooListener] Could not access microphone:', (error as Error).message)
      this.#stopped = true
    }
    if (this.#stopped) this.stop() // also closes a microphone that was opened after `stop`
    return this.#active
  }

  stop(): void {
    this.#active = false
    this.#stopped = true
    cancelAnimationFrame(this.#frame)
    for (const track of this.#capture?.getTracks() ?? []) track.stop()
    this.#capture = null
    this.#audio?.close()
    this.#audio = null
  }

  async #open(): Promise<void> {
    const capture = await navigator.mediaDevices.getUserMedia({
      audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
    })
    this.#capture = capture
    if (this.#stopped) return
    const audio = new AudioContext()
    this.#audio = audio
    if (audio.state === 'suspended') await audio.resume()
    if (this.#stopped) return

    const analyser = audio.createAnalyser()
    analyser.fftSize = 512
    audio.createMediaStreamSource(capture).connect(analyser) // and not to a speaker
    this.#active = true
    this.#listen(analyser)
  }

  /** Checks the latest samples once a frame, even while a menu is open. */
  #listen(analyser: AnalyserNode): void {
    const samples = new Uint8Array(analyser.frequencyBinCount)
    const look = () => {
      this.#frame = requestAnimationFrame(look)
      analyser.getByteTimeDomainData(samples)
      const now = performance.now()
      if (loudness(samples) <= LOUD || now - this.#lastLoudAt <= COOLDOWN_MS) return
      this.#lastLoudAt = now
      this.#onLoud()
    }
    look()
  }
}

/** Loudness of samples: their root mean square around 128, which is silence. */
function loudness(samples: Uint8Array): number {
  let sum = 0
  for (const sample of samples) sum += (sample - 128) ** 2
  return Math.sqrt(sum / samples.length)
}
