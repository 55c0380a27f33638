import { createMp3Encoder } from 'wasm-media-encoders'

/** The samples of a sound, -1 to 1: left and right, or one channel alone. */
export type Channels = readonly Float32Array[]

export const sampleRate = 48000

const frameLength = 1152
const encoderDelay = 576
const sideInfoLength = { 1: 17, 2: 32 }
const bitrates = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320]

/**
 * Encodes a sound as MP3. A frame before the encoder's own tells players what to trim at both ends. A loop is encoded
 * with some of its end before it and some of its start behind it, all to be trimmed: with silence there, the codec
 * would leave a click in the loop.
 */
export async function encodeMp3(music: Channels, { loops = false, vbrQuality = 4 } = {}): Promise<Uint8Array> {
  const around = loops ? 2 * frameLength : 0
  const channels = loops ? music.map((channel) => wrap(channel, around)) : music
  const count = channels.length === 2 ? 2 : 1
  const encoder = await createMp3Encoder()
  encoder.configure({ sampleRate, outputSampleRate: sampleRate, channels: count, vbrQuality })
  const parts: Buffer[] = []
  for (let at = 0; at < channels[0].length; at += sampleRate)
    parts.push(Buffer.from(encoder.encode(channels.map((channel) => channel.subarray(at, at + sampleRate)))))
  parts.push(Buffer.from(encoder.finalize()))
  const frames = Buffer.concat(parts)
  return Buffer.concat([infoFrame(frames, count, music[0].length, encoderDelay + around), frames])
}

function wrap(loop: Float32Array, around: number): Float32Array {
  const wrapped = new Float32Array(loop.length + 2 * around)
  wrapped.set(loop.subarray(-around))
  wrapped.set(loop, around)
  wrapped.set(loop.subarray(0, around), around + loop.length)
  return wrapped
}

/**
 * The first frame. It is silent, and its Xing and LAME tags hold frame count, seek table, and how many samples to drop
 * at either end.
 */
function infoFrame(frames: Buffer, channels: 1 | 2, length: number, before: number): Buffer {
  const starts: number[] = []
  for (let at = 0; at < frames.length; at += frameSize(frames, at)) starts.push(at)

  const frame = Buffer.alloc(frameSizeOf(128, 0))
  frame.set([0xff, 0xfb, (bitrates.indexOf(128) << 4) | (1 << 2), channels === 1 ? 0xc4 : 0x44])
  const size = frame.length + frames.length
  let at = 4 + sideInfoLength[channels]
  const put = (value: number, bytes: number) => {
    at = frame.writeUIntBE(value, at, bytes)
  }
  at += frame.write('Xing', at, 'latin1')
  put(0b1111, 4) // flags: all four fields follow
  put(starts.length, 4)
  put(size, 4)
  for (let percent = 0; percent < 100; percent++) {
    const start = frame.length + starts[Math.floor((percent / 100) * starts.length)]
    put(Math.min(255, Math.floor((start / size) * 256)), 1)
  }
  put(70, 4) // quality
  at += frame.write('LAME3.100', at, 'latin1')
  put(0x04, 1) // variable bit rate
  at += 1 + 4 + 2 + 2 + 1 + 1 // low-pass, gains, flags, lowest bit rate: left empty
  put((before << 12) | (starts.length * frameLength - before - length), 3)
  at += 1 + 1 + 2 // encoder settings: left empty
  put(size, 4)
  put(crc16(frames), 2)
  put(crc16(frame.subarray(0, at)), 2)
  return frame
}

function frameSize(bytes: Buffer, at: number): number {
  if (bytes.readUInt16BE(at) !== 0xfffb) throw new Error(`mp3: no frame at ${at}`)
  return frameSizeOf(bitrates[bytes[at + 2] >> 4], (bytes[at + 2] >> 1) & 1)
}

const frameSizeOf = (kbit: number, padding: number) => Math.floor((144_000 * kbit) / sampleRate) + padding

function crc16(bytes: Uint8Array): number {
  let crc = 0
  for (const byte of bytes) {
    crc ^= byte
    for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? (crc >> 1) ^ 0xa001 : crc >> 1
  }
  return crc
}
