import { phoneBridge } from '@/host/phoneBridge'
import { type GpuCapabilities, getGpuCapabilities } from './gpuProbe'

export type DeviceTier = 'low' | 'medium' | 'high'

/** What a device reports about itself. A null means that it doesn't report the value. */
export interface DeviceFacts extends GpuCapabilities {
  /** Platform of the app. "web" in every browser, even with `?mobile=1`. */
  platform: 'ios' | 'android' | 'web'
  iosMajor: number | null
  cores: number | null
  /** Memory in gigabytes. */
  deviceMemory: number | null
  /** Device pixels per CSS pixel. */
  dpr: number
  /** Width of the screen in CSS pixels. */
  screenW: number | null
  /** Height of the screen in CSS pixels. */
  screenH: number | null
}

export interface DeviceDiagnostics extends DeviceFacts {
  tier: DeviceTier
  /** Points for the device's weaknesses. Always 0 on computers. */
  score: number
}

/** Whether the game runs as the app of a phone or tablet. `/?mobile=1` makes it true in any browser. */
export const isMobile = (): boolean =>
  phoneBridge() !== null || new URLSearchParams(globalThis.location?.search).get('mobile') === '1'

let tier: DeviceTier | undefined

/** Performance class of the device, determined once. Computers are always "high". */
export function getPerformanceTier(): DeviceTier {
  tier ??= isMobile() ? ratePhone(readDevice()).tier : 'high'
  return tier
}

const STRONG_GPUS = /geforce|quadro|rtx|radeon (rx|pro)|apple m\d|arc(\(tm\))? a\d/

/** Whether a GPU is a powerful one, judged by its name in lower case. */
export const isStrongGpu = (renderer: string): boolean => STRONG_GPUS.test(renderer)

export const hasStrongGpu = (): boolean => !isMobile() && isStrongGpu(getGpuCapabilities().renderer)

export const isLowTierDevice = (): boolean => getPerformanceTier() === 'low'

export function getDeviceDiagnostics(): DeviceDiagnostics {
  const device = readDevice()
  return { ...device, tier: getPerformanceTier(), score: isMobile() ? ratePhone(device).score : 0 }
}

function readDevice(): DeviceFacts {
  const { userAgent, hardwareConcurrency, deviceMemory } = navigator as Navigator & { deviceMemory?: number }
  const ios = /OS (\d+)[_.]/i.exec(userAgent)
  return {
    platform: phoneBridge()?.platform ?? 'web',
    iosMajor: ios ? Number(ios[1]) : null,
    cores: hardwareConcurrency || null,
    deviceMemory: deviceMemory || null,
    dpr: devicePixelRatio || 1,
    screenW: screen.width || null,
    screenH: screen.height || null,
    ...getGpuCapabilities(),
  }
}

export function ratePhone(device: DeviceFacts): { tier: DeviceTier; score: number } {
  if (device.platform !== 'ios') {
    const score = countAndroidWeaknesses(device)
    return { tier: score >= 3 ? 'low' : 'high', score }
  }
  const score = countIosWeaknesses(device)
  const isTablet = shortSide(device) >= 700
  return { tier: score >= 4 ? 'low' : score >= 2 || !isTablet ? 'medium' : 'high', score }
}

const WEAK_GPUS = /adreno [345]|mali-4|mali-t[678]|mali-g5|powervr sgx|powervr rogue ge|vivante/
const MIDDLING_GPUS = /adreno 6|mali-g7/
const TRADEMARKS = / ?(\((tm|r)\)|[™®])/g // as in "adreno (tm) 506"

function countAndroidWeaknesses({ renderer, deviceMemory, cores, screenW, screenH }: DeviceFacts): number {
  const gpu = renderer.replace(TRADEMARKS, '')
  let score = 0
  if (WEAK_GPUS.test(gpu)) score += 3
  if (MIDDLING_GPUS.test(gpu)) score += 1
  if (deviceMemory) score += deviceMemory <= 2 ? 3 : deviceMemory <= 4 ? 1 : 0
  if (cores) score += cores <= 4 ? 2 : cores <= 6 ? 1 : 0
  if (screenW && screenH && screenW * screenH <= 1280 * 720) score += 1
  return score
}

function countIosWeaknesses(device: DeviceFacts): number {
  const { iosMajor, cores, dpr, maxTextureSize, maxRenderbufferSize, maxFragmentUniformVectors } = device
  let score = 0
  if (iosMajor) score += iosMajor <= 15 ? 3 : iosMajor <= 16 ? 1 : 0
  if (cores) score += cores <= 2 ? 3 : cores <= 4 ? 2 : cores <= 6 ? 1 : 0
  if (shortSide(device) <= 375 && longSide(device) <= 667 && dpr <= 2) score += 1
  if (maxTextureSize && maxTextureSize <= 8192) score += 2
  if (maxRenderbufferSize && maxRenderbufferSize <= 8192) score += 1
  if (maxFragmentUniformVectors && maxFragmentUniformVectors <= 512) score += 1
  return score
}

type Screen = Pick<DeviceFacts, 'screenW' | 'screenH'>
const shortSide = ({ screenW, screenH }: Screen) => Math.min(screenW ?? innerWidth, screenH ?? innerHeight)
const longSide = ({ screenW, screenH }: Screen) => Math.max(screenW ?? innerWidth, screenH ?? innerHeight)
