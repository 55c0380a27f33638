/*
 * Checks how devices are rated and what graphics quality they get. The first tables pass made-up
 * device facts and GPU names straight to pure functions. The page tests go through modules that
 * remember their answers, so each one replaces the browser's globals and imports those modules
 * anew before it asks for quality and pixel ratio.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { type DeviceFacts, isStrongGpu, ratePhone } from './DevicePerformance'

/**
 * Scores 0, so a case gets points only for what it overrides. Platform "web" is rated by the
 * Android rules, like everything except "ios".
 */
const phone: DeviceFacts = {
  platform: 'web',
  iosMajor: null,
  cores: 8,
  deviceMemory: 8,
  dpr: 3,
  screenW: 1920,
  screenH: 1080,
  renderer: 'adreno (tm) 740',
  maxTextureSize: 16384,
  maxRenderbufferSize: 16384,
  maxFragmentUniformVectors: 1024,
}
/**
 * Scores 0 as well, yet rates as medium: high needs a short side of at least 700 on iOS, and this
 * one has 390.
 */
const iphone: DeviceFacts = { ...phone, platform: 'ios', iosMajor: 17, deviceMemory: null, screenW: 390, screenH: 844 }

// The weak Android phone gets 3 points for its GPU, 1 for 4 GB and 1 for 412 × 915 pixels; 3 are
// enough for low. Missing values add nothing. On iOS low takes 4 points, such as 3 for version 15
// and 1 for a small screen.
it.each([
  ['a strong Android phone', phone, 0, 'high'],
  ['a weak Android phone', { ...phone, renderer: 'mali-g52', deviceMemory: 4, screenW: 412, screenH: 915 }, 5, 'low'],
  [
    'a phone that reports nothing',
    { ...phone, cores: null, deviceMemory: null, screenW: null, screenH: null },
    0,
    'high',
  ],
  ['an iPhone', iphone, 0, 'medium'],
  ['an older iPhone', { ...iphone, iosMajor: 16, cores: 6 }, 2, 'medium'],
  ['a small old iPhone', { ...iphone, iosMajor: 15, dpr: 2, screenW: 375, screenH: 667 }, 4, 'low'],
  ['an iPhone with a small GPU', { ...iphone, maxTextureSize: 8192, maxRenderbufferSize: 8192, cores: 6 }, 4, 'low'],
  ['a tablet', { ...iphone, screenW: 1180, screenH: 820 }, 0, 'high'],
] as const)('rates %s', (_name, device, score, tier) => {
  expect(ratePhone(device)).toEqual({ score, tier })
})

// Trademark signs are removed before matching: "adreno (tm) 506" becomes "adreno 506", which is
// worth 3 points.
it.each([
  ['Adreno (TM) 506', 3],
  ['ANGLE (Qualcomm, Adreno (TM) 506, OpenGL ES 3.2)', 3],
  ['Adreno (TM) 540, or similar', 3],
  ['ANGLE (Qualcomm, Vulkan 1.1.128 (Adreno (TM) 640 (0x06040001)), Qualcomm driver-512.502.0)', 1],
  ['ANGLE (ARM, Mali-T830, OpenGL ES 3.2)', 3],
  ['Mali-G715', 1],
  ['ANGLE (Imagination Technologies, PowerVR Rogue GE8320, OpenGL ES 3.2)', 3],
  ['PowerVR(R) SGX(TM) 544MP', 3],
])('finds the GPU in %s', (renderer, score) => {
  expect(ratePhone({ ...phone, renderer: renderer.toLowerCase() }).score).toBe(score)
})

// A bare "radeon(tm) graphics" isn't strong, since the pattern wants "rx" or "pro" after "radeon
// ".
it.each([
  ['ANGLE (NVIDIA, NVIDIA GeForce RTX 3060 Direct3D11 vs_5_0 ps_5_0, D3D11)', true],
  ['GeForce GTX 980, or similar', true],
  ['ANGLE (Apple, ANGLE Metal Renderer: Apple M2 Pro, Unspecified Version)', true],
  ['ANGLE (AMD, AMD Radeon RX 6700 XT (RADV NAVI22), OpenGL 4.6)', true],
  ['ANGLE (AMD, AMD Radeon(TM) Graphics Direct3D11 vs_5_0 ps_5_0, D3D11)', false],
  ['ANGLE (Intel, Intel(R) UHD Graphics 620 Direct3D11 vs_5_0 ps_5_0, D3D11)', false],
  ['ANGLE (Google, Vulkan 1.3.0 (SwiftShader Device (Subzero)), SwiftShader driver)', false],
  ['', false],
])('knows whether %s is strong', (renderer, isStrong) => {
  expect(isStrongGpu(renderer.toLowerCase())).toBe(isStrong)
})

describe('a page', () => {
  const stored = new Map<string, string>()

  beforeEach(() => {
    stored.clear()
    // Without this, the tier and the GPU record kept in module variables would carry over into the
    // next test.
    vi.resetModules()
    vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null })
    // By the iOS rules, version 16 and 6 cores give a point each, hence medium. By the Android
    // rules only the cores count, which leaves high.
    vi.stubGlobal('navigator', { userAgent: 'OS 16_4', hardwareConcurrency: 6 })
    vi.stubGlobal('screen', { width: 1280, height: 800 })
  })
  afterEach(() => vi.unstubAllGlobals())

  /** Opens a page with modules that have been loaded anew, since they remember their answers. */
  async function openPage(search: string, dpr: number, graphics?: object) {
    vi.stubGlobal('location', new URL(`https://example.org/${search}`))
    vi.stubGlobal('devicePixelRatio', dpr)
    if (graphics) stored.set('dunmerrow_graphics_settings', JSON.stringify(graphics))
    return { ...(await import('./graphicsQuality')), ...(await import('./platform')) }
  }

  const onIphone = () => vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } })

  // Computers stay between 1 and 2; phones have no upper limit, but 1 × 0.375 is raised to 0.75. A
  // stored "minimal" starts a computer at low, yet its pixel ratio follows the tier. The last
  // choice is dropped because it was made under another tier.
  it.each([
    ['', 3, undefined, 'high', 2],
    ['', 1, { graphicsQuality: 'low' }, 'low', 1],
    ['', 2, { graphicsQuality: 'minimal' }, 'low', 2],
    ['?mobile=1', 1, { graphicsQuality: 'minimal', mobilePerformanceTier: 'high' }, 'low', 0.75],
    ['?mobile=1', 3, { graphicsQuality: 'low', mobilePerformanceTier: 'low' }, 'high', 3],
  ])('at /%s with pixel ratio %d and %o starts at %s, drawn at %d', async (search, dpr, graphics, quality, ratio) => {
    const device = await openPage(search, dpr, graphics)
    expect(device.getInitialGraphicsQuality()).toBe(quality)
    expect(device.getMaxPixelRatio()).toBe(ratio)
  })

  // 3 × 0.75 is 2.25, while 2 × 0.75 would be 1.5 and is raised to 2.
  it.each([
    [3, 2.25],
    [2, 2],
  ])('on a middling phone with pixel ratio %d is drawn at %d', async (dpr, ratio) => {
    onIphone()
    const device = await openPage('', dpr)
    expect(device.getInitialGraphicsQuality()).toBe('medium')
    expect(device.getMaxPixelRatio()).toBe(ratio)
  })

  it('takes a small screen for a Steam Deck under Steam only, and draws it in full', async () => {
    const device = await openPage('', 1.5, { graphicsQuality: 'low' })
    expect(device.detectSteamDeck()).toBe(false)
    vi.stubGlobal('desktopShell', { isSteamEnabled: () => true, isSteamDeck: () => false })
    expect(device.detectSteamDeck()).toBe(true)
    // The stored low quality would give 1, but a Deck takes the ratio for high before stored
    // settings are read.
    expect(device.getMaxPixelRatio()).toBe(1.5)
    // The shell's answer is remembered, but the screen is measured on each call.
    vi.stubGlobal('screen', { width: 1920, height: 1080 })
    expect(device.detectSteamDeck()).toBe(false)
  })
})
