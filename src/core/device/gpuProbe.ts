/** Name and limits of the GPU. They are "" and 0 where the browser doesn't report them. */
export interface GpuCapabilities {
  /** Name of the GPU in lower case. */
  renderer: string
  maxTextureSize: number
  maxRenderbufferSize: number
  maxFragmentUniformVectors: number
}

let probed: GpuCapabilities | undefined

/** Reads name and limits of the GPU from a temporary WebGL context. Later calls return the same record. */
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
    // Keep what was read before the error.
  }
  return probed
}
