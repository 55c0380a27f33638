/** 0 and "" where the browser tells nothing. */
export interface GpuCapabilities {
  /** Lower case. */
  renderer: string
  maxTextureSize: number
  maxRenderbufferSize: number
  maxFragmentUniformVectors: number
}

let probed: GpuCapabilities | undefined

/** Asks the GPU once a run, with a WebGL context of its own that is given back at once. */
export function getGpuCapabilities(): GpuCapabilities {
  if (probed) return probed
  probed = { renderer: '', maxTextureSize: 0, maxRenderbufferSize: 0, maxFragmentUniformVectors: 0 }
  try {
    const gl = document.createElement('canvas').getContext('webgl')
    if (!gl) return probed
    const names = gl.getExtension('WEBGL_debug_renderer_info')
    if (names) probed.renderer = String(gl.getParameter(names.UNMASKED_RENDERER_WEBGL) || '').toLowerCase()
    probed.maxTextureSize = gl.getParameter(gl.MAX_TEXTURE_SIZE) || 0
    probed.maxRenderbufferSize = gl.getParameter(gl.MAX_RENDERBUFFER_SIZE) || 0
    probed.maxFragmentUniformVectors = gl.getParameter(gl.MAX_FRAGMENT_UNIFORM_VECTORS) || 0
    gl.getExtension('WEBGL_lose_context')?.loseContext()
  } catch {
    // What was read before stays.
  }
  return probed
}
